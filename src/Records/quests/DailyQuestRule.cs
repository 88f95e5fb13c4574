/// <summary>A quest of the day: the part of it that game and server both need.</summary>
public class DailyQuestRule : IChecked
{
    public string questId = "";
    public DailyQuestType questType;
    public int targetValue = 1;
    public List<RewardEntry> rewards =
    [
        new() { itemType = ItemIDType.StarGem, amount = 5 },
        new() { itemType = ItemIDType.PassExp, amount = 40 },
    ];

    /// <summary>Whether the game has all that the quest asks for.</summary>
    public bool isReady = true;

    /// <summary>The quest comes only to players who have had quests on so many days, today included.</summary>
    public int fromDay = 1;

    /// <summary>The quest comes only once this stage is cleared, counted from 0; null for everybody.</summary>
    public int? afterStage;

    public void Check(ContentCheck check)
    {
        check.That(questId.Length > 0, questId);
        check.That(targetValue > 0, targetValue);
    }

    public sealed class RewardEntry : IChecked
    {
        public required ItemIDType itemType;
        public int amount = 1;

        public void Check(ContentCheck check) => check.That(amount > 0, amount);
    }
}
