namespace OutGame.Backend;

/// <summary>The form of the queue's files.</summary>
public sealed class PersistedQueue
{
    public List<QueueItem> items = [];
}
