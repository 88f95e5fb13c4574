namespace OutGame.Backend;

/// <summary>Sends one kind of item and applies what the server answers. A failure of the call itself may be thrown.</summary>
public interface IQueuedCall
{
    Task<ExecuteResult> SendAsync(QueueItem item, CancellationToken ct);
}
