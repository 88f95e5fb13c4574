/// <summary>
/// Something that is sold in the store besides packs of star gems. Never rename it: orders refer to it by name.
/// </summary>
[Folder("store", Many = true)]
public sealed class StorePackage : ContentRecord, IChecked
{
    // The categories. The first three are the page of packages, each with the time after which it can be bought again.

    public const string Daily = "daily",
        Weekly = "weekly",
        Monthly = "monthly";

    /// <summary>Offered in the camp for a while.</summary>
    public const string Limited = "limited";

    /// <summary>Three that are bought one after the other. Each has <see cref="Step"/> in its name.</summary>
    public const string Steps = "limited_bundle";

    /// <summary>Supplies for a board of prizes.</summary>
    public const string Supplies = "pickup";

    /// <summary>By it the game tells the steps from what a server puts beside them.</summary>
    public const string Step = "step";

    /// <summary>
    /// How often supplies can be bought each time that they are there. The game can't show another limit.
    /// </summary>
    public const int SuppliesLimit = 2;

    static readonly IReadOnlyList<string> _categories =
    [
        Daily,
        Weekly,
        Monthly,
        Limited,
        Steps,
        Supplies,
        "membership",
        "pass",
    ];

    /// <summary>
    /// Where it is sold. The game also guesses what other servers mean by their words, so one that isn't listed above
    /// might land on any page.
    /// </summary>
    public string category = "";

    /// <summary>What players read: a key of the game's own texts.</summary>
    public string title = "";

    public int displayOrder;

    /// <summary>How much more it gives than its price is worth; 0 says nothing about it.</summary>
    public int efficiencyMultiplier;

    /// <summary>How often it may be bought within the time of <see cref="per"/>; 0 for no limit.</summary>
    public int limit;
    public LimitTime per;

    public List<Gift> gifts = [];

    /// <summary>The pass whose right side it opens, for good. Empty for anything else.</summary>
    public string pass = "";

    /// <summary>
    /// Such a package can be bought as long as a board of prizes is there; the limit counts for each of these times.
    /// </summary>
    public bool isForBoards;

    /// <summary>The package that has to be bought before. Empty for none.</summary>
    public string after = "";

    /// <summary>Offered in the camp for a while, once. Left out, it is there for everybody.</summary>
    public CampOffer? offer;

    public void Check(ContentCheck check)
    {
        check.That(_categories.Contains(category), category, expected: string.Join(" or ", _categories));
        check.That(category != Steps || Name.Contains(Step), Name, expected: $"\"{Step}\" in the name of a {Steps}");
        check.That(limit >= 0, limit);
        check.That(category != Supplies || limit == SuppliesLimit, limit);
        check.That(offer is not { hours: < 1 }, offer?.hours ?? 0, name: nameof(offer));
    }
}

/// <summary>When a limit begins anew.</summary>
public enum LimitTime
{
    Never,
    Day,
    Week,
    Month,
}
