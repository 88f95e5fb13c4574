using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static EventAttemptPendingStore;

/// <summary>
/// An entry that is free, or that the game has charged itself. The server hears of it by a
/// <see cref="FreeEntryMessage"/>.
/// </summary>
static class UnchargedEntry
{
    /// <summary>
    /// Begins an entry that is free, or that the game has charged itself. The server is told as soon as it can be
    /// reached. Earlier entries of this kind are forgotten if they are owed nothing and their run can't go on. The
    /// rewards of all others are asked for again.
    /// </summary>
    public static void Begin(PendingEventAttempt begun)
    {
        begun.attemptId = EntryList.NewId;
        EntryList.Forget(static entry => entry is { ServerTakesPrice: false, IsOwed: false, CanGoOn: false });
        List<PendingEventAttempt> owed = EntryList.All.FindAll(static entry =>
            entry is { IsOwed: true, CanGoOn: false }
        );
        EntryList.Add(begun);
        foreach (PendingEventAttempt entry in owed)
            EntryReward.ClaimAgain(entry).Watch("fetching the reward of a special mode");
        if (AuthRuntimeContext.Uid.Length == 0)
            Log.Warning(
                "[EventAttempt] nobody is signed in: the server learns of the entry when its reward is claimed"
            );
        else
            DurableOutboundQueue.Leave(QueueItemType.RunBeginEventAttempt, begun.attemptId, PayloadOf(begun));
    }

    /// <summary>Tells the server of an entry that it doesn't know. False when it refuses or doesn't answer.</summary>
    public static async Task<bool> Tell(PendingEventAttempt entry)
    {
        ServerAnswer<RunBeginEventAttemptResponse> told = await BackendClient.Ask(
            FreeEntryMessage.Ask(PayloadOf(entry), CancellationToken.None)
        );
        return told.Granted is not null;
    }

    static DurableOutboundQueue.RunBeginEventAttemptPayload PayloadOf(PendingEventAttempt entry) =>
        new()
        {
            attemptId = entry.attemptId,
            mode = entry.mode,
            level = entry.level,
            rewardMultiplier = entry.rewardMultiplier,
            entryCostType = entry.entryCostType,
            entryCostAmount = entry.entryCostAmount,
        };
}
