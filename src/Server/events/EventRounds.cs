namespace Server;

/// <summary>Events that come and go. A run, or a song, that counts for one of them is begun once and settled once.</summary>
static class EventRounds
{
    const string NotRunning = "This event is not running.";

    [Function("gameGenericEventGetActiveEvents")]
    static GenericEventResponse Get(Account account, GenericEventRequest asked) =>
        new() { ok = true, serverNowUtcMs = account.NowMs, events = [.. account.Content.All<ServerEvent>().Select(one => EventRound.Now(account, one)).Where(round => round.IsActive(account)).Select(round => round.Tell(account))] };

    [Function("gameGenericEventBeginRun", KnowsRepeats = true)]
    static GenericEventResponse Begin(Account account, GenericEventRequest asked)
    {
        EventRound round = Find(account, asked);
        EventRuns runs = account.Get<EventRuns>();
        bool isRepeated = runs.Find(asked) is not null;
        if (!isRepeated)
        {
            if (!round.IsActive(account)) throw new RefusedException("FAILED_PRECONDITION", NotRunning);
            if (asked.moonFestival is { } song) FestivalSongs.CheckIsOpen(account, round, song);
            runs.Open(asked, account.NowMs);
        }
        return Tell(account, round, isRepeated);
    }

    /// <summary>Also accepted long after the event, when it pays nothing any more: a refused one would come again for ever.</summary>
    [Function("gameGenericEventSettleRun", KnowsRepeats = true)]
    static GenericEventResponse Settle(Account account, GenericEventRequest asked)
    {
        EventRound round = Find(account, asked);
        EventRuns runs = account.Get<EventRuns>();
        EventRun run = runs.Find(asked) ?? runs.Open(asked, account.NowMs);
        bool isRepeated = run.isSettled;
        if (!isRepeated)
        {
            if (run.song.Length > 0) run.paidForSong = FestivalSongs.Pay(account, round, run, asked);
            run.isSettled = true;
        }
        GenericEventResponse answer = Tell(account, round, isRepeated);
        answer.grantedAmount = answer.minigameGrantedAmount = answer.confirmedMinigameGrantedAmount = run.paidForSong;
        return answer;
    }

    static EventRound Find(Account account, GenericEventRequest asked)
    {
        if (asked.runId.Length is 0 or > EventRuns.LongestId) throw new RefusedException("INVALID_ARGUMENT", "A run needs its name.");
        return EventRound.Find(account, asked.eventId) ?? throw new RefusedException("INVALID_ARGUMENT", "There is no such event.");
    }

    static GenericEventResponse Tell(Account account, EventRound round, bool isRepeated) => new() { ok = true, idempotent = isRepeated, serverNowUtcMs = account.NowMs, status = round.Tell(account) };
}
