using OutGame.Backend;

/// <summary>Finds the items that the server's answers name.</summary>
public static class RewardGrantDictionaryMapper
{
    /// <inheritdoc cref="GrantedThings.Of"/>
    public static List<RewardPopup.RewardItemData> ToMergedRewardPopupList(IReadOnlyDictionary<string, int> rewards) =>
        GrantedThings.Of(RewardSettlement.From(rewards));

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
