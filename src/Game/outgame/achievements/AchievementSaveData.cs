/// <summary>All that is known of an account's achievements.</summary>
public sealed class AchievementSaveData
{
    public string catalogId = AchievementManager.Catalog;
    public List<AchievementDefinitionEntry> definitionEntries = [];
    public List<AchievementProgressEntry> progressEntries = [];
    public List<AchievementTierStateEntry> tierStates = [];
    public List<AchievementClaimStateEntry> claimStates = [];
    public long lastSyncedAtTicks;
    public int achievementScore;

    /// <summary>Changes nothing: the tier follows from the score.</summary>
    public int achievementNameplateTier;

    public static AchievementSaveData CreateDefault(string catalogId) =>
        new() { catalogId = string.IsNullOrWhiteSpace(catalogId) ? AchievementManager.Catalog : catalogId };
}
