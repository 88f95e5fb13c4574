/// <summary>One row in the list of battle passes.</summary>
public sealed class BattlePassListEntrySave
{
    public string passId = "";
    public string title = "";
    public string titleStringId = "";
    public string seasonStringId = "";
    public string campaignChapterId = "";
    public string thumbnailKey = "";
    public int currentLevel;
    public int maxLevel;
    public string endDate = "";
    /// <summary>
    /// Stored beside endDate, not worked out from it, so it doesn't shrink by itself as days pass;
    /// whoever changes one must set both.
    /// </summary>
    public int remainingDays;
    public int currentPassXp;
    public bool premiumPurchased;
}
