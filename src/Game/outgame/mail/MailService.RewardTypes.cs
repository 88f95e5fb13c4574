/// <summary>How letters spell what they hold. Each thing has one name here, and an unknown one has none.</summary>
public static partial class MailService
{
    const string Gold = "gold",
        Key = "key",
        Pickaxe = "pickaxe",
        Satiety = "satiety",
        Fragment = "fragment";

    /// <summary>The one name of a thing, however it is spelled; empty for what is unknown.</summary>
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
            // Letters call food by its name only.
            { Item: ItemIDType.PreservedFood or ItemIDType.Chocolate } when int.TryParse(raw, out _) => "",
            // Coins of events and the points of a pass go another way, and are nothing new in the collection.
            {
                Item: ItemIDType.BorderBlockadeSeason1Coin
                    or ItemIDType.MoonEnergy
                    or ItemIDType.HalloweenEventCurrency
                    or ItemIDType.PassExp
            } => "",
            { Place: ItemPlace.Run } known => known.Name,
            { Place: ItemPlace.Heroes } known => AccountItems.Plain($"{known.Item}"),
            { } known => AccountItems.Underlined(known.Item),
            // Fragments of a hero who is newer than this release.
            _ => name.StartsWith(Fragment, StringComparison.Ordinal) ? name : "",
        };
    }

    /// <summary>Whether the server counts such things. All others lie in the bag of a run.</summary>
    static bool IsServerManagedRewardCanonical(string canonical) => canonical is not ("" or Gold or Key or Pickaxe);
}
