using Engine;

namespace OutGame.Backend;

/// <summary>
/// Who wants to know that something has reached the server. It has it, whatever becomes of the news: a listener that
/// fails keeps it from nobody else.
/// </summary>
sealed class QueueListeners
{
    public Action<string, BorderBlockadeSubmitRunResponse>? RaidSubmitted;
    public Action<string, string, HeroDictionaryClaimResponse>? EntryClaimed;

    public void TellRaidSubmitted(string uid, BorderBlockadeSubmitRunResponse answer)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(RaidSubmitted))
            Guard(() => listener(uid, answer));
    }

    public void TellEntryClaimed(string uid, string idempotencyKey, HeroDictionaryClaimResponse answer)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(EntryClaimed))
            Guard(() => listener(uid, idempotencyKey, answer));
    }

    public static void Guard(Action listener)
    {
        try
        {
            listener();
        }
        catch (Exception problem)
        {
            Log.Warning($"[queue] somebody who was told failed: {problem}");
        }
    }
}
