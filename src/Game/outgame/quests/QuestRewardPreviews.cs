using OutGame.Backend;

/// <summary>The rewards that the server has announced for the daily quests and for the chest.</summary>
sealed class QuestRewardPreviews(Dictionary<string, int> chest, Dictionary<string, Dictionary<string, int>> quests)
{
    /// <summary>The sum of these rewards, with one entry for each item.</summary>
    public List<QuestRewardEntryFb> Of(IEnumerable<string> taken, bool withChest)
    {
        IEnumerable<KeyValuePair<string, int>> rewards = taken.SelectMany(quest => quests.GetValueOrDefault(quest, []));
        return
        [
            .. RewardSettlement
                .SumOf(RewardSettlement.From(withChest ? rewards.Concat(chest) : rewards))
                .Select(static sum => new QuestRewardEntryFb { itemId = sum.Key, count = sum.Value }),
        ];
    }
}
