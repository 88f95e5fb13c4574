using Engine;

namespace OutGame.Backend;

/// <summary>A kind of message that carries a record.</summary>
public abstract class MessageWith<T> : Message
    where T : class
{
    /// <inheritdoc/>
    /// <exception cref="WireJsonException">The record is damaged.</exception>
    public sealed override Task<ExecuteResult> Send(QueueItem item, CancellationToken ct) =>
        Game.Own<WireJson>().Read<T>(item.payloadJson) is { } said
            ? Send(item, said, ct)
            : Task.FromResult(ExecuteResult.DeadLetter);

    /// <inheritdoc cref="Message.Send"/>
    protected abstract Task<ExecuteResult> Send(QueueItem item, T said, CancellationToken ct);
}
