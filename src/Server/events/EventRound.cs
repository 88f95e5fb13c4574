using System.Globalization;

namespace Server;

/// <summary>One round of a recurring event, with its begin and end in milliseconds since 1970.</summary>
sealed record EventRound(ServerEvent Event, long From, long Until)
{
    /// <summary>
    /// How long rewards can still be claimed after the end of a round, for players who were playing on the last
    /// evening.
    /// </summary>
    const long PaidLateMs = GameDays.DayMs;

    /// <summary>How many past rounds are searched. No device reports a run that is older.</summary>
    const int FoundRounds = 12;

    public string Id => Event.IdAt(From);

    /// <summary>The current round, or the next one.</summary>
    public static EventRound Now(Account account, ServerEvent one) => At(one, account.NowMs);

    /// <summary>The round of this moment, or the next one after it.</summary>
    public static EventRound At(ServerEvent one, long ms)
    {
        (long from, long until) = one.round.At(ms);
        return new(one, from, until);
    }

    /// <summary>The round with this id, even if it is over; null if there never was one.</summary>
    public static EventRound? Find(Account account, string id)
    {
        foreach (ServerEvent one in account.Content.All<ServerEvent>().Where(static one => !one.IsShells))
        {
            EventRound last = Now(account, one);
            for (int back = 0; back < FoundRounds; back++)
            {
                long earlier = back * one.round.days * GameDays.DayMs;
                EventRound round = new(one, last.From - earlier, last.Until - earlier);
                if (round.Id == id)
                    return round;
            }
        }
        return null;
    }

    public bool IsActive(Account account) => IsActive(account.NowMs);

    /// <param name="ms">In milliseconds since 1970.</param>
    public bool IsActive(long ms) => ms >= From && ms < Until;

    public bool IsPaying(long ms) => ms >= From && ms < Until + PaidLateMs;

    public GenericEventStatus Tell(Account account)
    {
        string item = ((int)Event.currency).ToString(CultureInfo.InvariantCulture),
            key = $"common_item_{item}";
        EventDay today = EventDays.Of(account, this);
        bool isActive = IsActive(account);
        var status = new GenericEventStatus
        {
            eventId = Id,
            resourceId = Event.resourceId,
            exchangePageId = Event.exchangePage,
            currencyItemId = item,
            currencyStorage = "inventory",
            inventoryItemKey = key,
            currencyRewardKey = $"common_reward_v2|inventory|{item}|{key}||",
            active = isActive,
            startsAtUtcMs = From,
            endsAtUtcMs = Until,
            balance = Rewards.CountOf(account, Event.currency),
            loginEnabled = Event.giftADay > 0,
            loginClaimable = isActive && !today.isGiftTaken,
            loginClaimed = today.isGiftTaken,
            loginAmount = Event.giftADay,
            participationEnabled = Event.runADay > 0,
            participated = today.hasRun,
            participationClaimable = isActive && today is { hasRun: true, isRunPaid: false },
            participationClaimed = today.isRunPaid,
            participationAmount = Event.runADay,
            monsterDropEnabled = Event.dropsADay > 0,
            monsterDropWeightsEnabled = Event.dropsADay > 0,
            monsterDropWeight = Event.dropWeight,
            monsterEmptyWeight = Event.emptyWeight,
            dailyDropCap = Event.dropsADay,
            dailyDropCount = today.drops,
        };
        if (Event.songsADay > 0)
            TellSongs(account, status);
        return status;
    }

    void TellSongs(Account account, GenericEventStatus status)
    {
        int songs = account.Get<EventRuns>().SongsOn(account, account.Day);
        long tomorrow = GameDays.EndOf(account.NowMs);
        // Songs can still be played for the record when all of today's coins have been earned.
        status.minigameEnabled = true;
        status.minigameRewardsAvailable = status.active;
        status.minigameBaseAmount = SongReward.Base;
        status.minigameBonusMax = SongReward.PerDifficulty * SongReward.Difficulties;
        status.minigameCapPeriod = "daily";
        status.minigameCapDays = 1;
        status.minigameCapAmount = Event.songsADay;
        status.minigameCap = Event.songsADay;
        status.minigamePeriodGranted = songs;
        status.minigameRemaining = Math.Max(0, Event.songsADay - songs);
        status.minigamePeriodStartUtcMs = tomorrow - GameDays.DayMs;
        status.minigameResetsAtUtcMs = tomorrow;
    }
}
