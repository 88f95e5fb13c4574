namespace Server;

/// <summary>
/// Gives the rewards for special modes. Most of them pay only for a win; the classic challenge
/// (<see cref="GameModeType.Classic"/>) also pays for each checkpoint on the way.
/// </summary>
static class EventRewards
{
    const string Unknown = "ERR_ATTEMPT_NOT_FOUND",
        NotWon = "ERR_NOT_CLEARED",
        NotYet = "ERR_RUN_SESSION_PENDING";

    /// <summary>The kinds of reward, as answers name them.</summary>
    public const string ForClear = "clear",
        ForCheckpoint = "checkpoint",
        Nothing = "none";

    /// <param name="times">How often the rewards are given. A boost together with a high multiplier is capped.</param>
    public static List<RoutedRewardEntryDto> Give(Account account, List<StageReward> rewards, int times) =>
        [
            .. rewards.Select(reward =>
                Give(account, reward.itemType, reward.amount * Math.Min(ModeBoost.HighestMultiplier, times))
            ),
        ];

    public static RoutedRewardEntryDto Give(Account account, ItemIDType item, int count)
    {
        MailGrantedRewardDto given = Rewards.Give(account, new() { item = item, count = count });
        return new()
        {
            itemId = given.itemId,
            count = given.count,
            channel = given.channel,
            finalCount = given.finalCount,
        };
    }

    [Function("gameRunClaimEventReward", "attemptId", "markCleared", "clearedCheckpointFloor", Again = nameof(Tell))]
    static RunClaimEventRewardResponse Claim(Account account, RunClaimEventRewardRequest asked)
    {
        if (account.Get<EventEntries>().Find(asked.attemptId) is not { } entry)
            return Refuse(Unknown);
        if (entry.state == EntryState.Refunded)
            return Refuse(EventEntries.GivenBack);
        if (entry.state == EntryState.NeverPaid)
            return Refuse(EventEntries.Cancelled);
        bool isClassic = entry.mode == GameModeType.Classic;
        if (!isClassic && !asked.markCleared)
            return Refuse(NotWon);
        var answer = new RunClaimEventRewardResponse
        {
            ok = true,
            attemptId = entry.id,
            mode = $"{entry.mode}",
            level = entry.level,
            rewardKind = Nothing,
            grantedRewards = [],
        };
        if (entry.state == EntryState.Won)
            return Tell(account, answer);
        int floor = FloorToPay(account, entry.mode, asked);
        // So many floors can't have been played in the time since the entry.
        if (floor > entry.floors && !Journey.Of(account).TryWalk(account, floor - entry.floors))
            return Refuse(NotYet);
        entry.floors = Math.Max(entry.floors, floor);
        answer.rewardKind = asked.markCleared ? ForClear : ForCheckpoint;
        if (isClassic)
            PayCheckpoints(account, entry, floor, answer);
        else
            PayClear(account, entry, answer);
        if (asked.markCleared)
        {
            entry.state = EntryState.Won;
            ModeProgress.Win(account, entry.mode, entry.level);
        }
        return Tell(account, answer);

        RunClaimEventRewardResponse Refuse(string error) => new() { attemptId = asked.attemptId, error = error };
    }

    /// <summary>
    /// The floor up to which the player is to be paid. All modes except the classic challenge count as a single floor.
    /// </summary>
    static int FloorToPay(Account account, GameModeType mode, RunClaimEventRewardRequest asked)
    {
        int last = mode == GameModeType.Classic ? account.Economy.classicCheckpoints.Max(static one => one.floor) : 1;
        return asked.markCleared ? last : Math.Clamp(asked.clearedCheckpointFloor, 0, last);
    }

    static void PayCheckpoints(Account account, EventEntry entry, int floor, RunClaimEventRewardResponse answer)
    {
        if (ModeProgress.TakeCheckpoints(account, entry.level, floor) is > 0 and var gems)
            answer.grantedRewards = [Give(account, ItemIDType.StarGem, gems)];
    }

    static void PayClear(Account account, EventEntry entry, RunClaimEventRewardResponse answer)
    {
        List<StageReward> rewards = [.. ModeProgress.Rewards(account, entry.mode, entry.level)];
        answer.grantedRewards = Give(account, rewards, entry.multiplier * entry.boost);
        answer.eventRewardMultiplier = entry.boost;
        answer.eventRewardBoostId = entry.boostId;
        answer.entryDailyAdSlotConsumed = entry.reservedDay == account.Day;
    }

    /// <summary>
    /// Fills in the current progress. An old answer that is repeated must not undo later progress in the game.
    /// </summary>
    static RunClaimEventRewardResponse Tell(Account account, RunClaimEventRewardResponse answer)
    {
        ModeProgress.Tell(account, answer);
        if (EntryPrices.PriceOf(account, answer.mode) is { } price)
            answer.dailyEventModeAdEntryCountAfter = AdvertisementCounts.EntriesOf(account, price.key);
        return answer;
    }
}
