namespace OutGame.Backend;

/// <summary>What the files of the queue hold.</summary>
public sealed class PersistedQueue
{
    public List<QueueItem> items = [];
}
