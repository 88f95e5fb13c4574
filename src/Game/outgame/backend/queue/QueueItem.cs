namespace OutGame.Backend;

/// <summary>One change that the server still has to learn of. Its fields are stored.</summary>
public sealed class QueueItem
{
    public string uid = "";
    public QueueItemType type;
    public string idempotencyKey = "";
    public string payloadJson = "";
    public int retryCount;
    public long createdAtUnixMs;
    public long nextAttemptUnixMs;
    public bool retrySuspended;
    public string lastError = "";
}
