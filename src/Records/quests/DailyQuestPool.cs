/// <summary>
/// All quests that a day may bring. Game and server read the same file, but the game uses more of its fields.
/// </summary>
public abstract class DailyQuestPool<T> : ContentRecord
    where T : DailyQuestRule
{
    public const string ResourceName = "daily-quests";

    /// <summary>How many rewards a player must have taken to open the chest.</summary>
    public const int MilestoneClaims = 5;

    public List<T> questPool = [];

    /// <summary>What lies in the chest.</summary>
    public List<DailyQuestRule.RewardEntry> milestoneRewards = [new() { itemType = ItemIDType.StarGem, amount = 130 }];

    public int dailyQuestCount = 7;

    /// <summary>Two of the same name: the first one counts.</summary>
    public T? GetQuestById(string questId)
    {
        foreach (T quest in questPool)
            if (quest.questId == questId)
                return quest;
        return null;
    }
}
