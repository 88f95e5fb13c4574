/// <summary>What waits in the book of the camp.</summary>
public static class CodexNews
{
    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;
    static IEnumerable<HeroDictionaryEntry> Entries => DataManager.InstanceOrNone?.HeroDictionaryDB?.Entries ?? [];

    public static bool HasHeroDictionaryAttention() =>
        HasClaimableHeroDictionaryAchievement() || HasUnreadHeroDictionaryStory();

    public static bool HasClaimableHeroDictionaryAchievement() =>
        Save is { } save
        && Entries.Any(entry => !save.IsHeroDictionaryCompleted(entry.id) && AreMet(save.Server, entry));

    public static bool HasUnreadHeroDictionaryStory() =>
        Save is { } save
        && Entries.Any(entry =>
            entry.hasStory && save.IsHeroDictionaryCompleted(entry.id) && !save.IsHeroDictionaryStoryRead(entry.id)
        );

    /// <summary>A blessing was held for the first time since the book was last open there.</summary>
    public static bool HasUnseenBlessDictionaryEntry() =>
        Save is { } save && save.GetDiscoveredBlessingItemIds().Any(save.IsBlessingNewForDictionary);

    /// <summary>All its heroes have come far enough.</summary>
    public static bool AreMet(ServerAuthorityData server, HeroDictionaryEntry entry) =>
        entry.requirements.Count > 0
        && entry.requirements.TrueForAll(asked =>
            Math.Max(0, HeroRecords.BreakthroughOf(server, asked.playerType)) >= asked.requiredBreakthroughLevel
        );
}
