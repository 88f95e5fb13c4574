/// <summary>
/// Turns the rewards in an answer of the server into the list for the reward popup. Unknown names are left out; unknown
/// numbers are not.
/// </summary>
public static class RewardGrantDictionaryMapper
{
    /// <summary>One entry for each item: star gems first, then the others by their numbers.</summary>
    public static List<RewardPopup.RewardItemData> ToMergedRewardPopupList(IReadOnlyDictionary<string, int> rewards)
    {
        Dictionary<ItemIDType, int> sums = [];
        foreach ((string key, int amount) in rewards)
            if (Enum.TryParse(NormalizeRewardPopupKey(key), out ItemIDType item))
                sums[item] = sums.GetValueOrDefault(item) + amount;
        return
        [
            .. sums.OrderBy(static sum => sum.Key == ItemIDType.StarGem ? 0 : (int)sum.Key)
                .Select(static sum => new RewardPopup.RewardItemData(sum.Key, sum.Value)),
        ];
    }

    /// <summary>The name or number of the item in <see cref="ItemIDType"/>. An unknown key stays as it is.</summary>
    public static string NormalizeRewardPopupKey(string rawKey)
    {
        if (
            CommonRewardDescriptor.TryParse(rawKey, out CommonRewardDescriptor common)
            && DataManager.Instance.ItemDB.GetItemByID(common.ItemId) is null
        )
            return rawKey.Trim();
        return AccountItems.ItemOf(rawKey) is { } item ? $"{item}" : rawKey.Trim();
    }
}
