/// <summary>What is thrown away. The server takes it, or it would be back with its next answer.</summary>
public static class ThrownItems
{
    const string Reason = "collection_destroy";

    /// <summary>False, and all of it is still there, when the server refuses or can't be reached.</summary>
    public static async Task<bool> Throw(ItemIDType item, int count)
    {
        if (count < 1 || count > ItemManager.CountOwned(item) || UserCurrencyManager.InstanceOrNone is not { } purse || ItemManager.InstanceOrNone is not { } bag) return false;
        await PurseCalls.TellEarned($"{item}");
        string key = PurseCalls.KeyOf($"{Reason}:{item}:{count}");
        return await (item switch
        {
            ItemIDType.StarGem or ItemIDType.CrystalStone or ItemIDType.StarSeed or ItemIDType.Grindstone or ItemIDType.PhantasmStone => purse.Currencies.Change($"{item}", -count, Reason, showLoading: false, null),
            ItemIDType.GoldenKey => purse.Keys.Spend("golden_key", count, showLoading: false, Reason),
            ItemIDType.DimensionKey => purse.Keys.Spend("dimension_key", count, showLoading: false, Reason),
            ItemIDType.RootKey => purse.Keys.Spend("root_key", count, showLoading: false, Reason),
            _ when CollectedGoods.FieldOf(item) is { } field => bag.RequestAdjustPersistentCurrencyAsync(field, -count, Reason, key),
            _ => PersistentItemManager.Instance?.RequestAddItemsWithResultAsync(ItemNames.ServerKeyOf(item) ?? $"{CommonRewardDescriptor.ItemPrefix}{item:D}", -count, Reason, key) ?? Task.FromResult(false),
        });
    }
}
