namespace Server;

/// <summary>The quests that somebody has on one day.</summary>
sealed class QuestDay
{
    public List<string> quests = [];
    public Dictionary<string, int> progress = [];
    public List<string> claimed = [];
    public bool isMilestoneClaimed;

    public bool HasAny => progress.Count + claimed.Count > 0;

    public bool IsChestFull => !isMilestoneClaimed && claimed.Count >= QuestRules.MilestoneClaims;

    /// <summary>The quests whose reward waits.</summary>
    public List<DailyQuestRule> Done(QuestRules rules) =>
        [
            .. quests
                .Where(quest => !claimed.Contains(quest))
                .Select(rules.GetQuestById)
                .OfType<DailyQuestRule>()
                .Where(rule => progress.GetValueOrDefault(rule.questId) >= rule.targetValue),
        ];

    /// <summary>Counts what was done since the last word.</summary>
    /// <returns>False for a quest that isn't there.</returns>
    public bool Add(QuestRules rules, string quest, int amount) =>
        amount > 0 && Raise(rules, quest, (long)progress.GetValueOrDefault(quest) + amount);

    /// <summary>Takes over what the device has counted, which may be more than anybody has told yet.</summary>
    public void Hear(QuestRules rules, List<QuestProgressSyncEntryFb> told)
    {
        foreach (QuestProgressSyncEntryFb entry in told)
            Raise(rules, entry.questId, entry.progress);
    }

    bool Raise(QuestRules rules, string quest, long to)
    {
        if (!quests.Contains(quest) || rules.GetQuestById(quest) is not { } rule)
            return false;
        progress[quest] = (int)Math.Max(progress.GetValueOrDefault(quest), Math.Min(to, rule.targetValue));
        return true;
    }
}
