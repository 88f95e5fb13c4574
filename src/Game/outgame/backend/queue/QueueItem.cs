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

    /// <summary>Why the last try has failed. Only the log tells it, so it isn't stored.</summary>
    internal string Failure { get; set; } = "";

    /// <param name="uid">Null or empty while nobody is signed in. Such an item goes nowhere.</param>
    /// <param name="payload">Null if the key says everything.</param>
    public static QueueItem Of(string? uid, QueueItemType type, string key, object? payload) =>
        new()
        {
            uid = uid ?? "",
            type = type,
            idempotencyKey = key,
            payloadJson = payload is null ? "{}" : Game.Own<WireJson>().Write(payload),
        };

    /// <summary>How long ago the player has made the change.</summary>
    public int SecondsAgo() =>
        (int)Math.Clamp((DurableOutboundQueue.NowUnixMs() - createdAtUnixMs) / 1000, 0, int.MaxValue);

    /// <summary>
    /// Whether the player has made the change today. Only the server's clock tells that, since the one of this machine
    /// may be wrong.
    /// </summary>
    public bool IsOfToday() =>
        DailyResetPolicy.DayKeyAt(DailyResetPolicy.NowUtcMs - SecondsAgo() * 1000L, legacyResetHour: 0)
        == DailyResetPolicy.DayKey();

    /// <summary>
    /// Whether it has waited for another try since the game began. The server may have counted it, and then repeats an
    /// answer that nobody here has heard.
    /// </summary>
    public bool WasTriedBefore() => nextAttemptUnixMs > createdAtUnixMs;

    /// <summary>Notes why the server refuses the item.</summary>
    public void NoteRefusal(string error)
    {
        lastError = error.Length > 0 ? error : "REFUSED";
        Log.Warning($"[queue] {type} {DurableOutboundQueue.ShortKey(idempotencyKey)} was refused: {lastError}");
    }

    /// <summary>The server refuses the item by an answer, but may take it later.</summary>
    public ExecuteResult TryLater(string reason)
    {
        if (reason.Length > 0)
            Failure = reason;
        return ExecuteResult.Retry;
    }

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
