/// <summary>Balances that the server counts, as they were last told or foreseen.</summary>
public sealed class Wallet(SaveLoadDataManager save)
{
    ServerAuthorityData Server => save.Server;

    /// <summary>Balances that are not given stay as they are.</summary>
    public void Set(int? starGem, int? crystalStones, int? starSeed, int? grindstone, int? phantasmStone, bool isSaved)
    {
        if (starGem is { } gems)
            Server.starGem = Math.Max(0, gems);
        if (crystalStones is { } crystals)
            Server.crystalStones = Math.Max(0, crystals);
        if (starSeed is { } seeds)
            Server.starSeed = Math.Max(0, seeds);
        if (grindstone is { } grindstones)
            Server.grindstone = Math.Max(0, grindstones);
        if (phantasmStone is { } phantasms)
            Server.phantasmStone = Math.Max(0, phantasms);
        if (isSaved)
            save.SaveAccountSoon();
    }

    /// <summary>
    /// Eats or finds something before the server has answered. Gives the new count; null when there is not enough.
    /// </summary>
    /// <param name="field">As the save names it.</param>
    public int? Change(string? field, int delta)
    {
        if (
            AccountItems.ItemOf(field) is not { } item
            || CollectedGoods.FieldOf(item) != field
            || AccountItems.CountOf(Server, item) is not { } count
        )
            return null;
        long changed = count + (long)delta;
        if (changed < 0)
            return null;
        AccountItems.TrySetCount(Server, item, changed);
        save.SaveAccountSoon();
        return (int)Math.Min(changed, int.MaxValue);
    }

    public int SetEventCoin(int balance, bool isSaved)
    {
        int count = Server.eventCoin = Math.Max(0, balance);
        ItemManager.Instance.NotifyItemCountChanged(ItemIDType.EventCoin, count);
        if (isSaved)
            save.SaveAccountSoon();
        return count;
    }
}
