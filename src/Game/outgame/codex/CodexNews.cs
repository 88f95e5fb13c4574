/// <summary>What is new in the codex, the book of the camp.</summary>
public static class CodexNews
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static IEnumerable<HeroDictionaryEntry> Entries => DataManager.Instance.HeroDictionaryDB.Entries;

    public static bool HasHeroDictionaryAttention() =>
        HasClaimableHeroDictionaryAchievement() || HasUnreadHeroDictionaryStory();

    public static bool HasClaimableHeroDictionaryAchievement() => Entries.Any(CanClaim);

    public static bool HasUnreadHeroDictionaryStory() =>
        Entries.Any(entry =>
            entry.hasStory && Save.IsHeroDictionaryCompleted(entry.id) && !Save.IsHeroDictionaryStoryRead(entry.id)
        );

    /// <summary>
    /// Whether the player has held a blessing for the first time since he last opened the page of blessings.
    /// </summary>
    public static bool HasUnseenBlessDictionaryEntry() =>
        Save.GetDiscoveredBlessingItemIds().Any(Save.IsBlessingNewForDictionary);

    public static bool CanClaim(HeroDictionaryEntry entry) =>
        !Save.IsHeroDictionaryCompleted(entry.id) && AreMet(Save.Server, entry);

    /// <summary>Whether all heroes of the story have the breakthroughs that it asks for.</summary>
    public static bool AreMet(ServerAuthorityData server, HeroDictionaryEntry entry) =>
        entry.requirements.Count > 0 && entry.requirements.TrueForAll(asked => IsMet(server, asked));

    public static bool IsMet(ServerAuthorityData server, HeroDictionaryRequirement asked) =>
        HeroRecords.BreakthroughOf(server, asked.playerType) >= asked.requiredBreakthroughLevel;
}
