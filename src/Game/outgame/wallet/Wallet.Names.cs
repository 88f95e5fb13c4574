/// <summary>
/// How others who build on this game write balances into the save. The game itself does it by
/// <see cref="CurrencyPurse"/>, so a new currency needs nothing here.
/// </summary>
public sealed class Wallet(SaveLoadDataManager save)
{
    ServerAuthorityData Server => save.Server;

    /// <summary>Sets the given balances. Those that are null stay as they are.</summary>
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
    /// Changes the count of a collected item without waiting for the server. Returns the new count; null, and nothing
    /// has changed, if the player has too few.
    /// </summary>
    /// <param name="field">The name of the field in the save.</param>
    public int? Change(string field, int delta)
    {
        if (
            AccountItems.Find(field) is not { Place: ItemPlace.Collection, Count: { } place } known
            || known.Name != field
        )
            return null;
        long changed = place(Server) + (long)delta;
        if (changed < 0)
            return null;
        place(Server) = (int)Math.Min(changed, int.MaxValue);
        save.SaveAccountSoon();
        return place(Server);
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
