/// <summary>What waits in the book of heroes.</summary>
public static class CodexNews
{
    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;
    static IEnumerable<HeroDictionaryEntry> Entries => DataManager.InstanceOrNone?.HeroDictionaryDB?.Entries ?? [];

    public static bool HasHeroDictionaryAttention() => HasClaimableHeroDictionaryAchievement() || HasUnreadHeroDictionaryStory();

    public static bool HasClaimableHeroDictionaryAchievement() => Save is { } save && Entries.Any(entry => entry.requirements.Count > 0
        && !save.Local.completedHeroDictionaryIds.Contains(entry.id)
        && entry.requirements.TrueForAll(asked => Math.Max(0, HeroRecords.BreakthroughOf(save.Server, asked.playerType)) >= asked.requiredBreakthroughLevel));

    public static bool HasUnreadHeroDictionaryStory() => Save is { } save && Entries.Any(entry => entry.hasStory
        && save.Local.completedHeroDictionaryIds.Contains(entry.id) && !save.Local.readHeroDictionaryStoryIds.Contains(entry.id));
}
