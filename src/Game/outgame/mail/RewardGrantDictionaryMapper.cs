/// <summary>
/// Makes a list for the reward popup of what the server says that it has given. A name that it doesn't know isn't
/// shown; a number always is.
/// </summary>
public static class RewardGrantDictionaryMapper
{
    /// <summary>Star gems first, the others by their numbers. Of each item there is one entry.</summary>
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

    /// <summary>The name or the number of an item. What is unknown stays as it is, and stands for none.</summary>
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
