/// <summary>
/// Entries into special modes. Each is remembered until the server has paid its reward or given back its price;
/// <see cref="EntryState"/> says what may happen to it until then. This is the door for all who play or end such a run.
/// The work is done by <see cref="EntryPayment"/>, <see cref="EntryRefund"/> and <see cref="EntryReward"/>, and
/// <see cref="UnsettledEntries"/> repeats it until the server has answered.
/// <para>
/// There are two kinds of entries. "V2" in a name means those that the server charges and refunds. The other ones are
/// free, or the game has charged them itself, and the server only hears of them (<see cref="UnchargedEntry"/>).
/// </para>
/// </summary>
public static partial class EventAttemptPendingStore
{
    /// <summary>The newest entry of any mode.</summary>
    public static PendingEventAttempt? Current => EntryList.All.LastOrDefault();

    public static PendingEventAttempt? NewestOf(GameModeType mode) =>
        EntryList.All.FindLast(entry => entry.mode == $"{mode}" && !entry.IsOwed);

    public static PendingEventAttempt? Find(string attemptId) => EntryList.Find(attemptId);

    /// <summary>
    /// The entry of the run that is being played, if the server has charged it. At the end of that run, it may be going
    /// back already.
    /// </summary>
    public static PendingEventAttempt? CurrentV2RunAttempt()
    {
        if (SaveLoadDataManager.Instance.Progress.currentEventAttemptId is not { Length: > 0 } named)
            return EntryList.All.FindLast(static entry =>
                entry is { ServerTakesPrice: true, State: EntryState.Playing }
            );
        return Find(named) is { ServerTakesPrice: true, runStarted: true, IsOwed: false } entry ? entry : null;
    }

    // How it begins.

    /// <inheritdoc cref="EntryPayment.Wish"/>
    public static PendingEventAttempt GetOrCreateV2BeginIntent(
        string mode,
        int level,
        int rewardMultiplier,
        string expectedEntryCostType,
        int expectedEntryCostAmount,
        bool entryViaDailyAdSlot
    ) =>
        EntryPayment.Wish(
            new()
            {
                mode = mode,
                level = Math.Max(1, level),
                rewardMultiplier = Math.Max(1, rewardMultiplier),
                expectedEntryCostType = expectedEntryCostType,
                expectedEntryCostAmount = Math.Max(0, expectedEntryCostAmount),
                entryViaDailyAdSlot = entryViaDailyAdSlot,
            }
        );

    /// <inheritdoc cref="EntryPayment.Ask"/>
    public static Task<V2BeginAttemptResult> TryBeginV2Async(PendingEventAttempt attempt) => EntryPayment.Ask(attempt);

    public static void MarkV2RunStarted(string? attemptId) =>
        EntryList.Change(attemptId, static entry => entry.runStarted |= entry.ServerTakesPrice);

    /// <inheritdoc cref="UnchargedEntry.Begin"/>
    /// <returns>The id of the entry.</returns>
    public static string BeginNewAttempt(
        string mode,
        int level,
        int rewardMultiplier,
        string? entryCostType,
        int entryCostAmount,
        bool entryViaDailyAdSlot
    )
    {
        var begun = new PendingEventAttempt
        {
            mode = mode,
            level = Math.Max(1, level),
            rewardMultiplier = Math.Max(1, rewardMultiplier),
            entryCostType = entryCostType ?? "",
            entryCostAmount = Math.Max(0, entryCostAmount),
            entryViaDailyAdSlot = entryViaDailyAdSlot,
        };
        UnchargedEntry.Begin(begun);
        return begun.attemptId;
    }

    // How it ends.

    public static void MarkCleared(string attemptId) =>
        EntryList.Change(attemptId, static entry => entry.cleared = true);

    /// <summary>Adds the entry if the list doesn't have it.</summary>
    public static void MarkCleared(PendingEventAttempt? attempt)
    {
        if (attempt is { attemptId.Length: > 0 })
            EntryList.ChangeOrAdd(attempt, static entry => entry.cleared = true);
    }

    /// <summary>The victory doesn't count after all.</summary>
    public static void MarkLost(string attemptId) => EntryList.Change(attemptId, static entry => entry.cleared = false);

    /// <summary>The server owes the reward of a checkpoint that the run has passed, even if that is lost.</summary>
    public static void MarkOwed(PendingEventAttempt attempt, int checkpointFloor) =>
        EntryList.ChangeOrAdd(attempt, entry =>
            entry.owedCheckpointFloor = Math.Max(entry.owedCheckpointFloor, checkpointFloor)
        );

    /// <inheritdoc cref="EntryReward.Claim"/>
    public static Task<ClaimResult> TryClaimAsync(
        PendingEventAttempt attempt,
        bool isWon,
        int checkpointFloor,
        int tries
    ) => EntryReward.Claim(attempt, isWon, checkpointFloor, tries);

    /// <inheritdoc cref="EntryRefund.Ask"/>
    public static Task<V2RefundAttemptResult> TryRefundV2Async(string attemptId, string reason) =>
        EntryRefund.Ask(attemptId, reason);

    /// <inheritdoc cref="EntryList.Forget"/>
    public static void MarkResolved(string attemptId) => EntryList.Forget(attemptId);

    /// <inheritdoc cref="UnsettledEntries.OfThisStart"/>
    public static Task RetryDeferredV2RefundsAsync() => UnsettledEntries.OfThisStart();

    /// <inheritdoc cref="UnsettledEntries.OfEarlierStarts"/>
    public static Task RetryAbandonedV2RefundsAsync() => UnsettledEntries.OfEarlierStarts();
}
