using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>What it means for a message that the server refuses a change of the purse.</summary>
static class PurseAnswers
{
    /// <summary>Noted when the server gives no reason.</summary>
    public const string Refused = "REFUSED";

    /// <summary>A refusal has told the true count, so the message is done in any case.</summary>
    public static ExecuteResult Settle(QueueItem item, bool isGranted, string error)
    {
        if (!isGranted)
            Note(item, error);
        return ExecuteResult.Success;
    }

    /// <summary>A refusal leaves the count in doubt, so the message is given up.</summary>
    public static ExecuteResult Judge(QueueItem item, bool isGranted, string error)
    {
        if (isGranted)
            return ExecuteResult.Success;
        Note(item, error.Length > 0 ? error : Refused);
        return ExecuteResult.Rejected;
    }

    static void Note(QueueItem item, string error)
    {
        item.lastError = error;
        Log.Warning($"[queue] {item.type} {ShortKey(item.idempotencyKey)} was refused: {error}");
    }
}
