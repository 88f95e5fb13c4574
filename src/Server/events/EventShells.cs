namespace Server;

/// <summary>The shell event: a daily gift, and shells that enemies drop. Runs report those at their end.</summary>
static class EventShells
{
    const string NotRunning = "ERR_EVENT_INACTIVE";

    [Function("eventShellGetStatus")]
    static EventShellStatusResponse Get(Account account, EventShellStatusRequest asked) =>
        Tell<EventShellStatusResponse>(account);

    /// <summary>Gives the gift once a day, whatever the key of the request.</summary>
    [Function("eventShellClaimDailyBonus", KnowsRepeats = true)]
    static EventShellClaimDailyBonusResponse Claim(Account account, EventShellClaimDailyBonusRequest asked)
    {
        long claimedAt = account.ClaimedAt(asked.idempotencyKey);
        if (At(account, claimedAt) is not { } round)
            return Refuse<EventShellClaimDailyBonusResponse>(account);
        EventDay day = EventDays.Of(account, round, GameDays.KeyAt(claimedAt));
        bool isRepeated = day.isGiftTaken;
        day.isGiftTaken = true;
        if (!isRepeated)
            Rewards.Give(account, new() { item = round.Event.currency, count = round.Event.giftADay });
        EventShellClaimDailyBonusResponse answer = Tell<EventShellClaimDailyBonusResponse>(account);
        answer.idempotent = isRepeated;
        answer.grantedAmount = round.Event.giftADay;
        return answer;
    }

    /// <summary>
    /// Pays each drop once. Its key is only remembered for the day, since another run may find shells in the same
    /// place.
    /// </summary>
    [Function("eventShellGrantMonsterDrop", KnowsRepeats = true)]
    static EventShellGrantMonsterDropResponse Grant(Account account, EventShellGrantMonsterDropRequest asked)
    {
        if (Now(account) is not { } round)
            return Refuse<EventShellGrantMonsterDropResponse>(account);
        EventDay today = EventDays.Of(account, round);
        bool isRepeated = today.dropKeys.Contains(asked.idempotencyKey);
        int granted = isRepeated ? 0 : today.PayDrops(account, round, asked.amount);
        // Only paid drops are remembered, so the daily limit also limits this list.
        if (granted > 0)
            today.dropKeys.Add(asked.idempotencyKey);
        EventShellGrantMonsterDropResponse answer = Tell<EventShellGrantMonsterDropResponse>(account);
        answer.idempotent = isRepeated;
        answer.grantedAmount = granted;
        return answer;
    }

    /// <summary>Pays the shells of a run, by the day on which they were found.</summary>
    /// <param name="foundAt">In milliseconds since 1970.</param>
    /// <returns>How many shells were paid.</returns>
    public static int PayDrops(Account account, int dropped, long foundAt) =>
        At(account, foundAt) is { } round
            ? EventDays.Of(account, round, GameDays.KeyAt(foundAt)).PayDrops(account, round, dropped)
            : 0;

    public static T Tell<T>(Account account)
        where T : EventShellStatusResponse, new()
    {
        var answer = new T { ok = true, eventCoin = Rewards.CountOf(account, ItemIDType.EventCoin) };
        if (Now(account) is not { } round)
            return answer;
        EventDay today = EventDays.Of(account, round);
        answer.eventActive = true;
        answer.popupEndsAtUtcMs = round.Until;
        answer.dailyBonusClaimable = !today.isGiftTaken;
        answer.dailyBonusAmount = round.Event.giftADay;
        answer.dailyDropCount = today.drops;
        answer.dailyDropCap = round.Event.dropsADay;
        answer.monsterDropWeight = round.Event.dropWeight;
        answer.monsterEmptyWeight = round.Event.emptyWeight;
        return answer;
    }

    static T Refuse<T>(Account account)
        where T : EventShellStatusResponse, new()
    {
        T answer = Tell<T>(account);
        answer.ok = false;
        answer.error = NotRunning;
        return answer;
    }

    /// <summary>The current round; null between two rounds, and if the content has no shell event.</summary>
    static EventRound? Now(Account account) => At(account, account.NowMs);

    static EventRound? At(Account account, long ms)
    {
        if (account.Content.All<ServerEvent>().FirstOrDefault(static one => one.IsShells) is not { } shells)
            return null;
        EventRound round = EventRound.At(shells, ms);
        return ms >= round.From ? round : null;
    }
}
