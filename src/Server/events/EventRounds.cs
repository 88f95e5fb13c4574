/*
 * Lists the active rounds of events, records runs, and pays coins for runs and daily gifts. A run
 * is known by its runId and eventId together: Begin stores it in EventRuns, and Settle finds it
 * there, pays it and marks it as settled. Claim needs no run and works on the state that EventDays
 * keeps for the day of the claim. These three answer through Tell after their changes, so the
 * status already includes them.
 */
namespace Server;

/// <summary>
/// Recurring events. A run or a song that counts for one is reported twice: when it begins and when it ends.
/// </summary>
static class EventRounds
{
    const string NotRunning = "This event is not running.";

    [Function("gameGenericEventGetActiveEvents")]
    static GenericEventResponse Get(Account account, GenericEventRequest asked) =>
        new()
        {
            ok = true,
            serverNowUtcMs = account.NowMs,
            events =
            [
                .. account
                    .Content.All<ServerEvent>()
                    .Where(static one => !one.IsShells)
                    .Select(one => EventRound.Now(account, one))
                    .Where(round => round.IsActive(account))
                    .Select(round => round.Tell(account)),
            ],
        };

    [Function("gameGenericEventBeginRun", KnowsRepeats = true)]
    static GenericEventResponse Begin(Account account, GenericEventRequest asked)
    {
        EventRound round = Find(account, asked);
        EventRuns runs = account.Get<EventRuns>();
        // A second begin of a stored run skips the checks below and leaves the run as it is, so it
        // succeeds even when the round has closed since.
        bool isRepeated = runs.Find(asked) is not null;
        if (!isRepeated)
        {
            MoonFestivalStart? song = asked.moonFestival is { songId.Length: > 0 } played ? played : null;
            // A run may be reported the next morning, if the player was offline. Songs can only be started online.
            bool isInTime = song is null ? round.IsPaying(account.NowMs) : round.IsActive(account);
            if (!isInTime)
                throw new RefusedException("FAILED_PRECONDITION", NotRunning);
            if (song is not null)
                FestivalSongs.CheckIsOpen(account, round, song);
            // The run is stored only after the checks, so a refused begin leaves none behind. Its
            // begunAt later decides on which day dropped coins are paid.
            runs.Open(asked, account);
        }
        return Tell(account, round, isRepeated);
    }

    /// <summary>
    /// Ends a run. This is accepted even long after the event, though nothing is paid for a run that began then: the
    /// game would repeat a refused request for ever.
    /// </summary>
    [Function("gameGenericEventSettleRun", KnowsRepeats = true)]
    static GenericEventResponse Settle(Account account, GenericEventRequest asked)
    {
        EventRound round = Find(account, asked);
        EventRuns runs = account.Get<EventRuns>();
        // If no begin was stored, the run is opened here and counts as begun now. No time is
        // checked, because run.Pay pays 0 for a moment at which the round isn't paying.
        EventRun run = runs.Find(asked) ?? runs.Open(asked, account);
        bool isRepeated = run.isSettled;
        if (!isRepeated)
        {
            if (run.song.Length > 0)
                run.paidForSong = FestivalSongs.Pay(account, round, run, asked);
            else
                run.paidForDrops = run.Pay(account, round, asked.dropCount, (day, left) =>
                    EventDays.Of(account, round, day).PayDrops(account, round, left)
                );
            // The mode is empty if the run was opened without trackParticipation, so such a run
            // doesn't count. Either reason will do, but only together with the right mode. An
            // earlier run that counted today stays counted, whatever this one adds.
            EventDays.Of(account, round).hasRun |=
                run.mode.Length > 0
                && run.mode == $"{round.Event.runMode}"
                && asked.reason is EventRunEnd.Completed or EventRunEnd.Defeated;
            run.isSettled = true;
        }
        GenericEventResponse answer = Tell(account, round, isRepeated);
        // The amounts are read from the stored run, so a repeated settle tells what the first one
        // paid without paying again.
        answer.minigameGrantedAmount = answer.confirmedMinigameGrantedAmount = run.paidForSong;
        answer.dropGrantedAmount = run.paidForDrops;
        answer.grantedAmount = run.paidForSong + run.paidForDrops;
        return answer;
    }

    /// <summary>Gives each kind of reward once a day, whatever the key of the request.</summary>
    [Function("gameGenericEventClaimReward", KnowsRepeats = true)]
    static GenericEventResponse Claim(Account account, GenericEventRequest asked)
    {
        EventRound round = EventRound.Find(account, asked.eventId)
            ?? throw new RefusedException("INVALID_ARGUMENT", "There is no such event.");
        long claimedAt = account.ClaimedAt(asked.takenOn);
        // The day and the check of the round below both go by claimedAt rather than by
        // account.NowMs.
        EventDay day = EventDays.Of(account, round, GameDays.KeyAt(claimedAt));
        EventGift gift = EventGift.Find(round, day, asked.rewardKind)
            ?? throw new RefusedException("INVALID_ARGUMENT", "There is no such reward.");
        if (!gift.IsTaken)
        {
            if (!round.IsActive(claimedAt))
                throw new RefusedException("FAILED_PRECONDITION", NotRunning);
            if (gift is not { Amount: > 0, IsEarned: true })
                throw new RefusedException("FAILED_PRECONDITION", "This reward isn't earned yet.");
            gift.Take(asked.idempotencyKey);
            Rewards.Give(account, new() { item = round.Event.currency, count = gift.Amount });
        }
        GenericEventResponse answer = Tell(account, round, isRepeated: gift.IsTaken);
        // The gift was read before Take, so IsTaken is still false for the request that has just
        // been paid. If key "a" received 50 coins, "a" sent again is told 50 but gets no more, and
        // key "b" is told 0.
        answer.grantedAmount = !gift.IsTaken || gift.PaidFor == asked.idempotencyKey ? gift.Amount : 0;
        return answer;
    }

    static EventRound Find(Account account, GenericEventRequest asked)
    {
        // A name of 1 to 100 characters is accepted; it is stored with the run and is needed to
        // find it again.
        if (asked.runId.Length is 0 or > EventRuns.LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "A run needs its name.");
        return EventRound.Find(account, asked.eventId)
            ?? throw new RefusedException("INVALID_ARGUMENT", "There is no such event.");
    }

    static GenericEventResponse Tell(Account account, EventRound round, bool isRepeated) =>
        new()
        {
            ok = true,
            idempotent = isRepeated,
            serverNowUtcMs = account.NowMs,
            status = round.Tell(account),
        };
}
