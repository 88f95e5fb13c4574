using Engine;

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

    /// <summary>Null when the payload can't be read.</summary>
    public T? Payload<T>()
        where T : class
    {
        try
        {
            return Game.Own<WireJson>().Read<T>(payloadJson);
        }
        catch (WireJsonException)
        {
            return null;
        }
    }
}
