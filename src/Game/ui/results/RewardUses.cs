using Engine;

/// <summary>
/// Explains what a reward is for and where it is spent, once to each account: on the result that brings the first one,
/// or in a run, when the hero finds it (<see cref="FirstNotes"/>).
/// </summary>
static class RewardUses
{
    /// <summary>There is no room for more. The others are explained when they are won again.</summary>
    const int Most = 2;

    /// <summary>
    /// The text styles of the place where an item is spent. In gold it would seem to be a button that leads there.
    /// </summary>
    const string OnDark = "brighter",
        OnPaper = "highlight-on-paper";

    public static bool IsUntold(Item item) => item.localizedDescription is not null && !ToldBefore.Has(KeyOf(item));

    /// <summary>
    /// Picks the items that are to be explained now, first those that can be spent, and remembers that they were.
    /// </summary>
    public static List<Item> TakeUntold(IEnumerable<Item> won, int most = Most)
    {
        List<Item> untold = [.. won.Where(IsUntold).DistinctBy(KeyOf).OrderByDescending(IsOfUse).Take(most)];
        untold.ForEach(Keep);
        return untold;
    }

    /// <summary>Says what new rewards are for. False when the player has won all of them before.</summary>
    public static bool Explain(IReadOnlyCollection<Item> won, Text uses)
    {
        List<Item> untold = TakeUntold(won);
        uses.Object.IsOn = untold.Count > 0;
        if (untold.Count == 0)
            return false;
        // Several are told apart by their signs.
        bool isOnly = won.Count == 1;
        uses.WriteBy(() => Write(untold, hasSigns: !isOnly));
        uses.align = isOnly ? Spot.Center : null;
        GameManager.Instance.Arrival.News.NoteExplained(untold);
        return true;
    }

    /// <summary>Remembers that the item was explained.</summary>
    public static void Keep(Item item)
    {
        ToldBefore.Keep(KeyOf(item));
        if (item.use is { } use)
            Game.Own<RewardDoors>().Name(use);
    }

    /// <summary>Call it when the player has used one: he needs no explanation any more.</summary>
    public static void Learn(ItemIDType used) => ToldBefore.TryKeep(KeyOf((int)used));

    /// <summary>One line for each item.</summary>
    public static string Write(IEnumerable<Item> items, bool hasSigns) =>
        string.Join('\n', items.Select(item => (hasSigns ? SignOf(item) : "") + Write(item, OnDark)));

    /// <summary>The item's name, and below it what it is for.</summary>
    public static string WriteNamed(Item item) =>
        $"{SignOf(item)}{Game.Of<Texts>().Of(item.localizedName)}\n{Write(item, OnPaper)}";

    public static string KeyOf(Item item) => KeyOf(item.itemID);

    static string KeyOf(int item) => $"reward_use_{item}";

    static string SignOf(Item item) => $"<sprite={item.itemIcon.Name}> ";

    static bool IsOfUse(Item item) => item.use is null or { IsOpen: true };

    /// <summary>Only a place that is open is lit, or the player would look for all the others first.</summary>
    static string Write(Item item, string placeStyle)
    {
        string about = Game.Of<Texts>().Of(item.localizedDescription!); // IsUntold leaves out items without one.
        return item.use is { } use ? $"{about} {use.WriteOut(placeStyle)}" : about;
    }
}
