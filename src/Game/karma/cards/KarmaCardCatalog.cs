/// <summary>All karma cards of the game, and how runs draw them.</summary>
public sealed class KarmaCardCatalog
{
    const string OldStart = "Karma_",
        GradeStart = "_G";

    /// <summary>
    /// Filled by Of with one group for each class, whose name is the group's id. Retired cards stay
    /// out, so whatever draws from here can't offer them.
    /// </summary>
    public List<KarmaCardGroup> groups = [];
    /// <summary>
    /// Of looks these up under the record names "normal" and "hard".
    /// </summary>
    public KarmaModeProfile? normalProfile,
        hellProfile;

    /// <summary>Cards that are no longer offered, though runs may still have them.</summary>
    public List<KarmaPositiveEffect> retiredPositives = [];

    /// <summary>Names of earlier versions lead to the cards of today.</summary>
    public static IReadOnlyDictionary<string, string> LegacyIdMap => OldCardNames.All;

    /// <summary>All cards that lie in content/karma.</summary>
    public static KarmaCardCatalog Of(Content content)
    {
        // Kept as an array because it is walked twice below, for the groups and for the retired
        // cards.
        KarmaCardEffect[] cards = [.. content.All<KarmaCardEffect>()];
        return new()
        {
            groups =
            [
                .. cards
                    .Where(card => card is not KarmaPositiveEffect { isRetired: true })
                    .GroupBy(card => card.GetType().Name)
                    .Select(group => new KarmaCardGroup
                    {
                        groupId = group.Key,
                        positives = [.. group.OfType<KarmaPositiveEffect>()],
                        negatives = [.. group.OfType<KarmaNegativeEffect>()],
                    }),
            ],
            retiredPositives = [.. cards.OfType<KarmaPositiveEffect>().Where(card => card.isRetired)],
            normalProfile = content.Find<KarmaModeProfile>("normal"),
            hellProfile = content.Find<KarmaModeProfile>("hard"),
        };
    }

    public KarmaCardEffect? FindById(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return null;
        string name = LegacyIdMap.GetValueOrDefault(id, id);
        // Exact names are tried on all cards first. The second search only asks whether a name
        // contains the old one, and takes the first card that fits, so it must not get ahead of an
        // exact match.
        return Everything.FirstOrDefault(card => IsCalled(card, name))
            ?? Everything.FirstOrDefault(card => WasCalled(card, name));
    }

    /// <summary>Without the retired ones.</summary>
    public List<KarmaPositiveEffect> GetAllPositives() => [.. groups.SelectMany(group => group.positives)];

    public List<KarmaNegativeEffect> GetAllNegatives() => [.. groups.SelectMany(group => group.negatives)];

    /// <summary>
    /// Compares names and not references, so a copy of a retired record is recognised too.
    /// </summary>
    public bool IsRetired(KarmaPositiveEffect effect) =>
        retiredPositives.Exists(card => IsCalled(card, effect.EffectId) || IsCalled(card, effect.Name));

    /// <summary>Empty for a card that belongs to no group.</summary>
    public string GetGroupId(KarmaCardEffect? effect) =>
        groups.Find(group => CardsOf(group).Contains(effect))?.groupId ?? "";

    /// <summary>
    /// Retired cards are included so that runs which still have them can find them. They come last,
    /// so an offered card wins when both fit.
    /// </summary>
    IEnumerable<KarmaCardEffect> Everything => groups.SelectMany(CardsOf).Concat(retiredPositives);

    static IEnumerable<KarmaCardEffect> CardsOf(KarmaCardGroup group) =>
        group.positives.Concat<KarmaCardEffect>(group.negatives);

    static bool IsCalled(KarmaCardEffect card, string name) =>
        card.EffectId.Equals(name, StringComparison.OrdinalIgnoreCase)
        || card.Name.Equals(name, StringComparison.OrdinalIgnoreCase);

    /// <summary>"Karma_AttackBoost_G2" is the card of grade 2 whose name holds "AttackBoost".</summary>
    static bool WasCalled(KarmaCardEffect card, string old)
    {
        // The grade must agree, so an old name without one never fits a card whose name has one.
        if (!GradeOf(card.Name).Equals(GradeOf(old), StringComparison.OrdinalIgnoreCase))
            return false;
        string core = old.StartsWith(OldStart, StringComparison.OrdinalIgnoreCase) ? old[OldStart.Length..] : old;
        // "Karma_AttackBoost_G2" has become "AttackBoost_G2" by now, and leaves "AttackBoost".
        if (core.LastIndexOf(GradeStart, StringComparison.OrdinalIgnoreCase) is > 0 and var end)
            core = core[..end];
        // Each name contains the empty text, so an empty core would fit any card of that grade.
        return core.Length > 0 && card.Name.Contains(core, StringComparison.OrdinalIgnoreCase);
    }

    static string GradeOf(string name) =>
        name.LastIndexOf(GradeStart, StringComparison.OrdinalIgnoreCase) is >= 0 and var start ? name[start..] : "";
}
