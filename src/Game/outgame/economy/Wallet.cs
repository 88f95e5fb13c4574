using Engine;

/// <summary>Balances that the server counts, as they were last told or foreseen.</summary>
public sealed class Wallet(SaveLoadDataManager save)
{
    ServerAuthorityData Server => save.Server;

    /// <summary>Balances that are not given stay as they are.</summary>
    public void Set(int? starGem, int? crystalStones, int? starSeed, int? grindstone, int? phantasmStone, bool isSaved)
    {
        if (starGem is { } gems) Server.starGem = Math.Max(0, gems);
        if (crystalStones is { } crystals) Server.crystalStones = Math.Max(0, crystals);
        if (starSeed is { } seeds) Server.starSeed = Math.Max(0, seeds);
        if (grindstone is { } grindstones) Server.grindstone = Math.Max(0, grindstones);
        if (phantasmStone is { } phantasms) Server.phantasmStone = Math.Max(0, phantasms);
        save.SaveAccountSoon(isSaved);
    }

    /// <summary>Eats or finds something before the server has answered. Gives the new count, or -1 when there is not enough.</summary>
    /// <param name="field">As the save names it.</param>
    public int Change(string? field, int delta)
    {
        int count;
        switch (field)
        {
            case "preservedFood" when CanChange(Server.preservedFood, delta, out count): Server.preservedFood = count; break;
            case "chocolate" when CanChange(Server.chocolate, delta, out count): Server.chocolate = count; break;
            case "eventCoin" when CanChange(Server.eventCoin, delta, out count): Server.eventCoin = count; break;
            default: return -1;
        }
        save.SaveAccountSoon();
        return count;
    }

    public int SetEventCoin(int balance, bool isSaved)
    {
        int count = Server.eventCoin = Math.Max(0, balance);
        Game.Find<ItemManager>()?.NotifyItemCountChanged(ItemIDType.EventCoin, count);
        save.SaveAccountSoon(isSaved);
        return count;
    }

    static bool CanChange(int current, int delta, out int count)
    {
        long changed = (long)current + delta;
        count = (int)Math.Clamp(changed, 0, int.MaxValue);
        return changed >= 0;
    }
}
