using System.Globalization;

/// <summary>
/// Makes a list for the reward popup of what the server says that it has given. It knows all that letters may hold, and a few names
/// more; what it doesn't know isn't shown.
/// </summary>
public static class RewardGrantDictionaryMapper
{
    /// <summary>Star gems first, the others by their numbers. Of each item there is one entry.</summary>
    public static List<RewardPopup.RewardItemData> ToMergedRewardPopupList(IReadOnlyDictionary<string, int>? rewards)
    {
        Dictionary<ItemIDType, int> sums = [];
        if (rewards is not null)
            foreach ((string key, int amount) in rewards)
                if (Enum.TryParse(NormalizeRewardPopupKey(key), out ItemIDType item)) sums[item] = sums.GetValueOrDefault(item) + amount;
        return [.. sums.OrderBy(static sum => sum.Key == ItemIDType.StarGem ? 0 : (int)sum.Key).Select(static sum => new RewardPopup.RewardItemData(sum.Key, sum.Value))];
    }

    /// <summary>The name or the number of an item. What is unknown stays as it is, and stands for none.</summary>
    public static string NormalizeRewardPopupKey(string? rawKey)
    {
        if (string.IsNullOrWhiteSpace(rawKey)) return "";
        string key = rawKey.Trim();
        if (CommonRewardDescriptor.TryParse(rawKey, out CommonRewardDescriptor common) && DataManager.Instance?.ItemDB?.GetItemByID(common.ItemId) is not null) return common.ItemId.ToString(CultureInfo.InvariantCulture);
        ItemIDType? item = key.ToLowerInvariant() switch
        {
            "hard" => ItemIDType.StarGem,
            "passexp" or "pass_exp" => ItemIDType.PassExp,
            "goldcoin" or "gold_coin" => ItemIDType.GoldCoin,
            "silver_key" or "silverkey" => ItemIDType.Key,
            "pickax" => ItemIDType.PickAxe,
            "fragmentsylvia" or "fragment_sylvia" => ItemIDType.FragmentSilvia,
            // Known by its exact name only.
            "crystalfragment" => null,
            _ => MailService.ItemOf(MailService.ToCanonicalRewardType(key)),
        };
        return item is { } known ? $"{known}" : key;
    }
}
