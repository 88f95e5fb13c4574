using Engine;

/// <summary>
/// What a reward is for, and where: told once to each account, on the result that brings the first of it or, for what
/// is found on the way, by <see cref="FirstNotes"/>.
/// </summary>
static class RewardUses
{
    /// <summary>More than these have no room. The others are told when they are won again.</summary>
    const int Most = 3;

    /// <summary>The styles in which the place stands out.</summary>
    const string OnDark = "highlight",
        OnPaper = "highlight-on-paper";

    /// <summary>How often the account was told each thing that is told only at first, rewards or not.</summary>
    public static Dictionary<string, int> Shown => SaveLoadDataManager.Instance.Local.shownIntroductions;

    public static bool IsUntold(Item item) => item.localizedDescription is not null && !Shown.ContainsKey(KeyOf(item));

    /// <summary>Takes the items whose use is told now, and remembers them.</summary>
    public static List<Item> TakeUntold(IEnumerable<Item> won, int most = Most)
    {
        List<Item> untold = [.. won.Where(IsUntold).DistinctBy(KeyOf).Take(most)];
        untold.ForEach(Keep);
        return untold;
    }

    /// <summary>Remembers that the player was told what the item is for.</summary>
    public static void Keep(Item item)
    {
        Shown[KeyOf(item)] = 1;
        if (item.use is { } use)
            Game.Own<RewardDoors>().Name(use);
    }

    /// <summary>A line for each.</summary>
    public static string Write(IEnumerable<Item> items, bool hasSigns) =>
        string.Join('\n', items.Select(item => (hasSigns ? SignOf(item) : "") + Write(item, OnDark)));

    /// <summary>Below its name, for a message.</summary>
    public static string WriteNamed(Item item) =>
        $"{SignOf(item)}{Game.Of<Texts>().Of(item.localizedName)}\n{Write(item, OnPaper)}";

    public static string KeyOf(Item item) => $"reward_use_{item.itemID}";

    static string SignOf(Item item) => $"<sprite={item.itemIcon.Name}> ";

    static string Write(Item item, string placeStyle)
    {
        string about = Game.Of<Texts>().Of(item.localizedDescription!); // Whatever has none counts as told.
        return item.use is { } use ? $"{about} <style={placeStyle}>{use.Written}</style>" : about;
    }
}
