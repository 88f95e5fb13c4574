/// <summary>What waits in the book of the camp.</summary>
public static class CodexNews
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static IEnumerable<HeroDictionaryEntry> Entries => DataManager.Instance.HeroDictionaryDB.Entries;

    public static bool HasHeroDictionaryAttention() =>
        HasClaimableHeroDictionaryAchievement() || HasUnreadHeroDictionaryStory();

    public static bool HasClaimableHeroDictionaryAchievement() =>
        Entries.Any(entry => !Save.IsHeroDictionaryCompleted(entry.id) && AreMet(Save.Server, entry));

    public static bool HasUnreadHeroDictionaryStory() =>
        Entries.Any(entry =>
            entry.hasStory && Save.IsHeroDictionaryCompleted(entry.id) && !Save.IsHeroDictionaryStoryRead(entry.id)
        );

    /// <summary>A blessing was held for the first time since the book was last open there.</summary>
    public static bool HasUnseenBlessDictionaryEntry() =>
        Save.GetDiscoveredBlessingItemIds().Any(Save.IsBlessingNewForDictionary);

    /// <summary>True when all heroes of the story have come far enough.</summary>
    public static bool AreMet(ServerAuthorityData server, HeroDictionaryEntry entry) =>
        entry.requirements.Count > 0 && entry.requirements.TrueForAll(asked => IsMet(server, asked));

    public static bool IsMet(ServerAuthorityData server, HeroDictionaryRequirement asked) =>
        HeroRecords.BreakthroughOf(server, asked.playerType) >= asked.requiredBreakthroughLevel;
}
