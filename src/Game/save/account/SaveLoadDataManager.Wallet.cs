using Engine;

/// <summary>Balances that the server counts. What is mirrored in the inventory changes there too.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Balances that are not given stay as they are.</summary>
    public void ApplyWalletServerCache(int? starGem, int? crystalStones, int? starSeed, int? grindstone, int? phantasmStone, bool save)
    {
        InventoryRuntime own = Runtime.inventory;
        if (starGem is { } gems) Server.starGem = Math.Max(0, gems);
        if (crystalStones is { } crystals) Server.crystalStones = own.crystalStones = Math.Max(0, crystals);
        if (starSeed is { } seeds) Server.starSeed = own.starSeed = Math.Max(0, seeds);
        if (grindstone is { } grindstones) Server.grindstone = own.grindstone = Math.Max(0, grindstones);
        if (phantasmStone is { } phantasms) Server.phantasmStone = own.phantasmStone = Math.Max(0, phantasms);
        if (save) SaveSoonIfAllowed();
    }

    /// <summary>Eats or finds something before the server has answered. Gives the new count, or -1 when there is not enough.</summary>
    /// <param name="fieldName">As the save names it.</param>
    public int ApplyConsumablePersistentLocalDelta(string? fieldName, int delta)
    {
        InventoryRuntime own = Runtime.inventory;
        int count;
        switch (fieldName)
        {
            case "preservedFood" when CanChange(Server.preservedFood, delta, out count): Server.preservedFood = own.preservedFood = count; break;
            case "chocolate" when CanChange(Server.chocolate, delta, out count): Server.chocolate = own.chocolate = count; break;
            case "eventCoin" when CanChange(Server.eventCoin, delta, out count): Server.eventCoin = own.eventCoin = count; break;
            default: return -1;
        }
        SaveSoonIfAllowed();
        return count;
    }

    public int ApplyEventCoinLocalBalance(int eventCoin, bool save)
    {
        int count = Server.eventCoin = Runtime.inventory.eventCoin = Math.Max(0, eventCoin);
        Game.Find<ItemManager>()?.NotifyItemCountChanged(ItemIDType.EventCoin, count);
        if (save) SaveSoonIfAllowed();
        return count;
    }

    static bool CanChange(int current, int delta, out int count)
    {
        long changed = (long)current + delta;
        count = (int)Math.Clamp(changed, 0, int.MaxValue);
        return changed >= 0;
    }
}
