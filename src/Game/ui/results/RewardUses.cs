using Engine;

/// <summary>
/// What a reward is for, and where: told once to each account, on the result that brings the first of it.
/// </summary>
static class RewardUses
{
    /// <summary>More than these have no room. The others are told when they are won again.</summary>
    const int Most = 3;

    /// <summary>Those that are told now.</summary>
    public static List<Item> TakeUntold(IEnumerable<Item> won)
    {
        Dictionary<string, int> shown = SaveLoadDataManager.Instance.Local.shownIntroductions;
        List<Item> untold =
        [
            .. won.Where(item => item.localizedDescription is not null && !shown.ContainsKey(KeyOf(item)))
                .DistinctBy(KeyOf)
                .Take(Most),
        ];
        foreach (Item item in untold)
        {
            shown[KeyOf(item)] = 1;
            if (item.use is { } use)
                Game.Own<RewardDoors>().Name(use);
        }
        return untold;
    }

    /// <summary>A line for each.</summary>
    public static string Write(IEnumerable<Item> items, bool hasSigns) =>
        string.Join('\n', items.Select(item => Write(item, hasSigns)));

    static string Write(Item item, bool hasSign)
    {
        string sign = hasSign ? $"<sprite={item.itemIcon.Name}> " : "",
            about = item.localizedDescription is { } text ? Game.Of<Texts>().Of(text) : "",
            place = item.use is { } use ? $" <color=#ffc63d>{use.Written}</color>" : "";
        return sign + about + place;
    }

    static string KeyOf(Item item) => $"reward_use_{item.itemID}";
}
