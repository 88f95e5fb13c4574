namespace Server;

/// <summary>A player's quests on one day.</summary>
sealed class QuestDay
{
    public List<string> quests = [];
    public Dictionary<string, int> progress = [];
    public List<string> claimed = [];
    public bool isMilestoneClaimed;

    public bool HasAny => progress.Count + claimed.Count > 0;

    public bool IsChestFull => !isMilestoneClaimed && claimed.Count >= QuestRules.MilestoneClaims;

    /// <summary>The completed quests whose reward hasn't been taken.</summary>
    public List<DailyQuestRule> Done(QuestRules rules) =>
        [
            .. quests
                .Where(quest => !claimed.Contains(quest))
                .Select(rules.GetQuestById)
                .OfType<DailyQuestRule>()
                .Where(rule => progress.GetValueOrDefault(rule.questId) >= rule.targetValue),
        ];

    /// <summary>Adds progress to a quest.</summary>
    /// <returns>False if the player doesn't have this quest.</returns>
    public bool Add(QuestRules rules, string quest, int amount) =>
        amount > 0 && Raise(rules, quest, (long)progress.GetValueOrDefault(quest) + amount);

    /// <summary>
    /// Accepts the progress that the device has counted, which may be more than it has reported so far.
    /// </summary>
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
