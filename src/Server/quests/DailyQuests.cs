namespace Server;

/// <summary>
/// The daily quests. The device counts the progress; the server gives the reward of each quest, and of the chest for
/// several quests, only once. A claim from a device that was offline names its day, and counts for the quests of that
/// day.
/// </summary>
sealed class DailyQuests
{
    const string NoSuchQuest = "ERR_QUEST_NOT_FOUND",
        NotDone = "ERR_QUEST_NOT_COMPLETED",
        Already = "ERR_ALREADY_CLAIMED",
        Nothing = "ERR_NOTHING_TO_CLAIM",
        IsOver = "ERR_QUEST_DAY_OVER";
    const string QueuedKey = "claim:quest",
        Claimed = "claimed",
        PaidBefore = "already_claimed_other";

    const int OthersKept = 10;

    /// <summary>On how many days this player has had quests.</summary>
    public int daysSeen;

    public Dictionary<string, QuestDay> days = [];

    [Function("questGetDailyStatus")]
    static QuestDailyStatusResponse GetStatus(Account account, QuestDailyStatusRequest asked)
    {
        QuestDay today = Today(account);
        QuestRules rules = QuestRules.Of(account);
        return new()
        {
            ok = true,
            currentDate = account.Day,
            selectedQuests = today.quests,
            milestoneClaimed = today.isMilestoneClaimed,
            questEntries =
            [
                .. today.quests.Select(quest => new QuestEntryFb
                {
                    questId = quest,
                    progress = today.progress.GetValueOrDefault(quest),
                    claimed = today.claimed.Contains(quest),
                }),
            ],
            completedCount = today.claimed.Count + today.Done(rules).Count,
            milestoneRewardPreview = Preview(rules.milestoneRewards),
            questRewardPreviews =
            [
                .. today
                    .quests.Select(rules.GetQuestById)
                    .OfType<DailyQuestRule>()
                    .Select(static rule => new QuestRewardPreviewEntryFb
                    {
                        questId = rule.questId,
                        rewards = Preview(rule.rewards),
                    }),
            ],
            serverUtcNowMs = account.NowMs,
            questUtcOffsetMinutes = GameDays.OffsetMinutes,
        };
    }

    [Function("questClaimReward")]
    static QuestClaimRewardResponse Claim(Account account, QuestClaimRewardRequest asked)
    {
        QuestRules rules = QuestRules.Of(account);
        if (DayOf(account, asked.idempotencyKey) is not { } day)
            return Refuse(IsOver);
        if (!day.quests.Contains(asked.questId))
            return Refuse(NoSuchQuest);
        if (day.claimed.Contains(asked.questId))
            return Refuse(Already);
        day.Hear(rules, asked.progressEntries);
        if (day.Done(rules).Find(rule => rule.questId == asked.questId) is not { } done)
            return Refuse(NotDone);
        day.claimed.Add(done.questId);
        return new()
        {
            ok = true,
            questId = done.questId,
            rewards = Pay(account, done.rewards),
        };

        QuestClaimRewardResponse Refuse(string error) => new() { questId = asked.questId, error = error };
    }

    [Function("questClaimAll")]
    static QuestClaimAllResponse ClaimAll(Account account, QuestClaimContextRequest asked)
    {
        QuestRules rules = QuestRules.Of(account);
        if (DayOf(account, asked.idempotencyKey) is not { } day)
            return new() { error = IsOver };
        day.Hear(rules, asked.progressEntries);
        List<DailyQuestRule> done = day.Done(rules);
        day.claimed.AddRange(done.Select(static rule => rule.questId));
        IEnumerable<DailyQuestRule.RewardEntry> rewards = done.SelectMany(static rule => rule.rewards);
        if (day.IsChestFull)
        {
            day.isMilestoneClaimed = true;
            rewards = rewards.Concat(rules.milestoneRewards);
        }
        // If there is nothing to give the request is refused, or the device would repeat it again and again.
        else if (done.Count == 0)
            return new() { error = Nothing, milestoneClaimed = day.isMilestoneClaimed };
        return new()
        {
            ok = true,
            claimedQuests = [.. done.Select(static rule => rule.questId)],
            milestoneClaimed = day.isMilestoneClaimed,
            rewards = Pay(account, rewards),
        };
    }

    [Function("questClaimMilestone")]
    static QuestClaimMilestoneResponse ClaimMilestone(Account account, QuestClaimContextRequest asked)
    {
        if (DayOf(account, asked.idempotencyKey) is not { } day)
            return new() { error = IsOver };
        if (day.isMilestoneClaimed)
            return new() { ok = true, claimResult = PaidBefore };
        QuestRules rules = QuestRules.Of(account);
        day.Hear(rules, asked.progressEntries);
        if (!day.IsChestFull)
            return new() { error = NotDone };
        day.isMilestoneClaimed = true;
        return new()
        {
            ok = true,
            claimResult = Claimed,
            rewards = Pay(account, rules.milestoneRewards),
        };
    }

    [Function("questReportProgress")]
    static QuestReportResponse Report(Account account, QuestReportRequest asked)
    {
        QuestDay today = Today(account);
        return new()
        {
            ok = today.Add(QuestRules.Of(account), asked.questId, asked.amount),
            questId = asked.questId,
            progress = today.progress.GetValueOrDefault(asked.questId),
        };
    }

    /// <summary>Counts the progress that a run has made in quests, each for its day.</summary>
    /// <returns>How many entries belonged to a known quest.</returns>
    public static int Count(Account account, List<RunSessionQuestDeltaFb> told)
    {
        if (told.Count == 0)
            return 0;
        // This may be the first time today that quests are needed, so they are drawn now.
        Today(account);
        Dictionary<string, QuestDay> days = account.Get<DailyQuests>().days;
        QuestRules rules = QuestRules.Of(account);
        int applied = 0;
        foreach (RunSessionQuestDeltaFb delta in told)
            if (days.GetValueOrDefault(delta.dayKey)?.Add(rules, delta.questId, delta.amount) == true)
                applied++;
        return applied;
    }

    static QuestDay Today(Account account)
    {
        DailyQuests own = account.Get<DailyQuests>();
        if (own.days.TryGetValue(account.Day, out QuestDay? today))
            return today;
        // Only the last few other days are kept. If the clock is wrong, one of them may be the real one. Days without
        // any progress are removed first.
        List<string> others =
        [
            .. own
                .days.Keys.Where(day => IsPast(account, day) || string.CompareOrdinal(day, account.Day) > 0)
                .OrderBy(day => own.days[day].HasAny),
        ];
        foreach (string day in others.SkipLast(OthersKept))
            own.days.Remove(day);
        own.daysSeen++;
        today = new() { quests = DrawnQuests.Of(account, own.daysSeen) };
        // The dictionary is built anew so that the oldest day comes first. After a removal, an old one would put the
        // next entry into the gap.
        own.days = new(own.days) { [account.Day] = today };
        return today;
    }

    /// <summary>
    /// The quests that a claim is for; null if their day is over for good. The key of a claim that was sent later
    /// contains its day.
    /// </summary>
    static QuestDay? DayOf(Account account, string key)
    {
        QuestDay today = Today(account);
        if (!key.StartsWith(QueuedKey, StringComparison.Ordinal))
            return today;
        return key.Split(':') is [_, _, var day, ..] && !IsPast(account, day)
            ? account.Get<DailyQuests>().days.GetValueOrDefault(day)
            : null;
    }

    /// <summary>
    /// Whether the player has had quests on too many days since. Only those days count: somebody may claim a reward
    /// without a line and come back a month later.
    /// </summary>
    static bool IsPast(Account account, string day) =>
        account
            .Get<DailyQuests>()
            .days.Keys.Count(other =>
                string.CompareOrdinal(other, day) > 0 && string.CompareOrdinal(other, account.Day) <= 0
            ) > account.Economy.longestOfflineDays;

    static List<QuestRewardEntryFb> Preview(List<DailyQuestRule.RewardEntry> rewards) =>
        [
            .. rewards.Select(static reward => new QuestRewardEntryFb
            {
                itemId = Rewards.NameOf(reward.itemType),
                count = reward.amount,
            }),
        ];

    static List<QuestRewardEntryFb> Pay(Account account, IEnumerable<DailyQuestRule.RewardEntry> rewards) =>
        [
            .. Rewards
                .GiveAll(
                    account,
                    rewards.Select(static reward => new Gift { item = reward.itemType, count = reward.amount })
                )
                .Select(static given => new QuestRewardEntryFb
                {
                    itemId = given.itemId,
                    count = given.count,
                    channel = given.channel,
                    finalCount = given.finalCount,
                }),
        ];
}
