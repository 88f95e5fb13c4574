using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// Asks the server again for what it hasn't settled. That is done at each start and end of the game, and whenever the
/// player enters a special mode. What is <see cref="Owed"/> doesn't wait for that.
/// </summary>
static class UnsettledEntries
{
    const string Abandoned = "boot_abandoned";

    /// <summary>Asks again for refunds of this start of the game.</summary>
    public static async Task OfThisStart()
    {
        foreach (PendingEventAttempt entry in EntryList.All)
            if (entry is { State: EntryState.GoingBack, IsOfThisStart: true })
                await EntryRefund.Ask(entry.attemptId, EntryRefund.Failure);
    }

    /// <summary>
    /// Gives back entries that the server may have been paid for without being heard. Whoever comes anew may have
    /// nothing else to enter with.
    /// </summary>
    public static async Task NeverPlayed()
    {
        foreach (PendingEventAttempt entry in EntryList.All)
            if (entry is { ServerTakesPrice: true, State: EntryState.Wished, IsOfThisStart: true })
                await EntryRefund.Ask(entry.attemptId, EntryRefund.Failure);
    }

    /// <summary>
    /// Settles entries of an earlier start of the game: rewards are fetched, and runs in which the game was closed are
    /// given back.
    /// </summary>
    public static async Task OfEarlierStarts()
    {
        List<PendingEventAttempt> abandoned = EntryList.All.FindAll(static entry =>
            entry is { ServerTakesPrice: true, IsOwed: false, IsOfThisStart: false, CanGoOn: false }
        );
        await Claim(static entry => entry.ServerTakesPrice);
        foreach (PendingEventAttempt entry in abandoned)
            await EntryRefund.Ask(entry.attemptId, Abandoned);
        // All others wait until the next uncharged entry begins.
        await Claim(static entry => entry is { ServerTakesPrice: false, IsClassic: true });
        await ClaimChapters();
    }

    /// <summary>
    /// Fetches all that the server owes for runs that have ended: rewards, and keys that go back. False outside of the
    /// camp: a run may be played whose last checkpoint is owed, and its entry must not end before it does.
    /// </summary>
    public static async Task<bool> Owed()
    {
        if (GameManager.InstanceOrNone is not { CurrentState: GameManager.GameState.Camp, onTransition: false })
            return false;
        await OfThisStart();
        await Claim(static entry => entry.ServerTakesPrice || entry.IsClassic);
        await ClaimChapters();
        return true;
    }

    /// <summary>
    /// Called when the game is closed, since runs that cost keys can't go on then. Whoever plays next on another device
    /// has his keys or his reward there, and needn't come back to this one. A slow line holds him up only for a moment.
    /// </summary>
    public static Task Leave()
    {
        const double LongestSeconds = 2;
        return Task.WhenAny(Settle(), Task.Delay(TimeSpan.FromSeconds(LongestSeconds), Game.Current.Clock));

        static async Task Settle()
        {
            foreach (PendingEventAttempt entry in EntryList.All)
                if (entry.IsOwed && (entry.ServerTakesPrice || entry is { IsClassic: true, CanGoOn: false }))
                    await EntryReward.ClaimAgain(entry);
                else if (entry is { ServerTakesPrice: true, IsOfThisStart: true })
                    await EntryRefund.Ask(entry.attemptId, EntryRefund.Failure);
            await ClaimChapters();
        }
    }

    /// <summary>Waves and challenges pay without an entry.</summary>
    static async Task ClaimChapters()
    {
        await WaveModeProgressService.ClaimUnpaidAsync();
        await ChallengeChapterProgressService.ClaimUnpaidAsync();
    }

    static async Task Claim(Predicate<PendingEventAttempt> which)
    {
        foreach (PendingEventAttempt entry in EntryList.All.FindAll(which))
            if (entry is { IsOwed: true, CanGoOn: false })
                await EntryReward.ClaimAgain(entry);
    }
}
