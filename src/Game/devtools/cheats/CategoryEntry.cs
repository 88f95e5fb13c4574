/*
 * Holds the one table that ties each page of the developer panel to its group, its text and its
 * key. CheatKeys walks through the table when it is created and binds each key that isn't None, so
 * a key given here works without further code. F10 is left out because CheatKeys binds it to the
 * stones itself. A new category needs an entry here, or looking it up fails.
 */
using Engine;

/// <summary>A line in the list of the developer panel.</summary>
/// <param name="Label">The key of its text.</param>
/// <param name="Key">Opens the page from anywhere. Pages that are seldom needed have none.</param>
public sealed record CategoryEntry(CheatCategory Category, CheatCategoryGroup Group, string Label, Key Key = Key.None)
{
    /// <summary>In the order of the list.</summary>
    public static IReadOnlyList<CategoryEntry> All { get; } =
    [
        new(CheatCategory.PermanentCurrency, CheatCategoryGroup.Grant, "cheat.page.currency", Key.F1),
        new(CheatCategory.RunCurrency, CheatCategoryGroup.Grant, "cheat.page.run_currency", Key.F2),
        new(CheatCategory.CharacterFragments, CheatCategoryGroup.Grant, "cheat.page.heroes", Key.F3),
        new(CheatCategory.Equipment, CheatCategoryGroup.Grant, "cheat.page.equipment", Key.F4),
        new(CheatCategory.StoneMine, CheatCategoryGroup.Grant, "cheat.page.stones"),
        new(CheatCategory.CombatSettings, CheatCategoryGroup.InRun, "cheat.page.combat", Key.F5),
        new(CheatCategory.EnemySummon, CheatCategoryGroup.InRun, "cheat.page.enemies", Key.F6),
        new(CheatCategory.KarmaCards, CheatCategoryGroup.InRun, "cheat.page.karma", Key.F7),
        new(CheatCategory.Blessings, CheatCategoryGroup.InRun, "cheat.page.blessings", Key.F8),
        new(CheatCategory.StageMove, CheatCategoryGroup.InRun, "cheat.page.stages", Key.F9),
        new(CheatCategory.Commerce, CheatCategoryGroup.Qa, "cheat.page.shop", Key.F11),
        new(CheatCategory.Progress, CheatCategoryGroup.Qa, "cheat.page.progress"),
        new(CheatCategory.Achievements, CheatCategoryGroup.Qa, "cheat.page.achievements"),
        new(CheatCategory.Ranking, CheatCategoryGroup.Qa, "cheat.page.ranking"),
        new(CheatCategory.Account, CheatCategoryGroup.Account, "cheat.page.account"),
    ];

    /// <summary>
    /// Qa has no case of its own and gets its text from the last one, as would any group added
    /// without a case.
    /// </summary>
    public static string LabelOf(CheatCategoryGroup group) =>
        group switch
        {
            CheatCategoryGroup.Grant => "cheat.group.grant",
            CheatCategoryGroup.InRun => "cheat.group.run",
            CheatCategoryGroup.Account => "cheat.group.account",
            _ => "cheat.group.tests",
        };

    /// <summary>
    /// Searches by category, since the order of the list differs from the numbers of the enum:
    /// StoneMine is 13 but stands at index 4, where index 13 is Ranking. First throws if no entry
    /// matches.
    /// </summary>
    public static CategoryEntry Of(CheatCategory category) => All.First(entry => entry.Category == category);
}
