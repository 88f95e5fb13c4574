/// <summary>
/// The gold, keys and pickaxes that the hero carries. In normal runs he also has the karma shop's grants, which the
/// save keeps apart.
/// </summary>
sealed class RunCurrencies(SaveLoadDataManager save)
{
    SaveLoadDataManager.InventoryRuntime Held => save.Runtime.inventory;
    RunInventory Saved => save.ActiveRun.inventory;

    public void Load() => Set(Saved.gold, Saved.keys, Saved.pickaxes);

    /// <summary>The grants come on top of these numbers.</summary>
    public void Set(int gold, int keys, int pickaxes)
    {
        Held.gold = gold;
        Held.keys = keys;
        Held.pickaxes = pickaxes;
        if (save.CurrentGameMode != GameModeType.Normal)
            return;
        Held.gold += Saved.karmaShopGrantGold;
        Held.keys += Saved.karmaShopGrantKeys;
        Held.pickaxes += Saved.karmaShopGrantPickaxes;
    }

    public void Commit()
    {
        RunInventory saved = Saved;
        if (save.CurrentGameMode == GameModeType.Normal)
        {
            saved.gold = WithoutGrant(Held.gold, ref saved.karmaShopGrantGold);
            saved.keys = WithoutGrant(Held.keys, ref saved.karmaShopGrantKeys);
            saved.pickaxes = WithoutGrant(Held.pickaxes, ref saved.karmaShopGrantPickaxes);
        }
        else
        {
            saved.gold = Math.Max(0, Held.gold);
            saved.keys = Math.Max(0, Held.keys);
            saved.pickaxes = Math.Max(0, Held.pickaxes);
        }
    }

    /// <summary>
    /// The number without the karma shop's grant, which loading adds again. A grant that is partly spent shrinks to the
    /// rest.
    /// </summary>
    static int WithoutGrant(int held, ref int grant)
    {
        held = Math.Max(0, held);
        grant = Math.Min(grant, held);
        return held - grant;
    }
}
