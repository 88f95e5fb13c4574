using Engine;

namespace OutGame.Backend;

/// <summary>
/// Listeners that hear when something has reached the server. One that fails keeps the news from nobody else.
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
            Log.Warning($"[queue] a listener has failed: {problem}");
        }
    }
}
