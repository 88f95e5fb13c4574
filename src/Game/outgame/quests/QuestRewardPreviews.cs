/// <summary>The rewards that the server has announced for the daily quests and for the chest.</summary>
sealed class QuestRewardPreviews(Dictionary<string, int> chest, Dictionary<string, Dictionary<string, int>> quests)
{
    /// <summary>The sum of these rewards, with one entry for each item.</summary>
    public List<QuestRewardEntryFb> Of(IEnumerable<string> taken, bool withChest)
    {
        Dictionary<string, int> sums = [];
        foreach (string quest in taken)
            if (quests.TryGetValue(quest, out Dictionary<string, int>? rewards))
                Add(rewards);
        if (withChest)
            Add(chest);
        return [.. sums.Select(static sum => new QuestRewardEntryFb { itemId = sum.Key, count = sum.Value })];

        void Add(Dictionary<string, int> rewards)
        {
            foreach ((string item, int count) in rewards)
                if (count > 0)
                    sums[item] = sums.GetValueOrDefault(item) + count;
        }
    }
}
