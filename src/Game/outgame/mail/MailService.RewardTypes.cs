/// <summary>Letters may spell the same gift in several ways. This gives each gift one name.</summary>
public static partial class MailService
{
    const string Gold = "gold",
        Key = "key",
        Pickaxe = "pickaxe",
        Satiety = "satiety",
        Fragment = "fragment";

    /// <summary>The one name of a gift, however it is spelled; empty for an unknown gift.</summary>
    public static string ToCanonicalRewardType(string raw)
    {
        if (string.IsNullOrWhiteSpace(raw))
            return "";
        if (CommonRewardDescriptor.TryParse(raw, out _))
            return raw.Trim();
        string name = AccountItems.Plain(raw);
        if (name is Satiety or "stamina")
            return Satiety;
        return AccountItems.Find(raw) switch
        {
            // In letters, food is only known by its name, not by its number.
            { Item: ItemIDType.PreservedFood or ItemIDType.Chocolate } when int.TryParse(raw, out _) => "",
            // Coins of events and points of a pass are handled elsewhere, and aren't shown as new in the collection.
            {
                Item: ItemIDType.BorderBlockadeSeason1Coin
                    or ItemIDType.MoonEnergy
                    or ItemIDType.HalloweenEventCurrency
                    or ItemIDType.PassExp
            } => "",
            { Place: ItemPlace.Run } known => known.Name,
            { Place: ItemPlace.Heroes } known => AccountItems.Plain($"{known.Item}"),
            { } known => AccountItems.Underlined(known.Item),
            // Fragments may belong to a hero that this release doesn't know yet.
            _ => name.StartsWith(Fragment, StringComparison.Ordinal) ? name : "",
        };
    }

    /// <summary>Whether the server counts this gift. The others only exist within a run.</summary>
    static bool IsServerManagedRewardCanonical(string canonical) => canonical is not ("" or Gold or Key or Pickaxe);
}
