/// <summary>Throws items away. The server has to take them, or they would be back with its next answer.</summary>
public static class ThrownItems
{
    const string Reason = "collection_destroy";

    /// <summary>False when the server refuses or can't be reached. Then all items are still there.</summary>
    public static async Task<bool> Throw(ItemIDType item, int count)
    {
        if (count > ItemManager.Instance.GetItemCount(item))
            return false;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        await PurseCalls.TellEarned($"{item}");
        return await (
            AccountItems.Of(item) switch
            {
                { Place: ItemPlace.Wallet } known => purse.Currencies.Change(
                    known.Name,
                    -count,
                    Reason,
                    showLoading: false,
                    // Without a key, a second press during the request shares its answer and throws nothing more away.
                    key: null
                ),
                { Place: ItemPlace.Keys } known => purse.Keys.Spend(known.Name, count, showLoading: false, Reason),
                { Place: ItemPlace.Collection } known => ItemManager.Instance.RequestAdjustPersistentCurrencyAsync(
                    known.Name,
                    -count,
                    Reason,
                    NewKey()
                ),
                var known => PersistentItemManager.Instance.RequestAddItemsWithResultAsync(
                    known?.Name ?? $"{CommonRewardDescriptor.ItemPrefix}{item:D}",
                    -count,
                    Reason,
                    NewKey()
                ),
            }
        );

        string NewKey() => PurseCalls.KeyOf($"{Reason}:{item}:{count}");
    }
}
