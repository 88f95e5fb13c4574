using Engine;

/// <summary>What the hero of a run carries loose: gold, keys and pickaxes. Others are told when they change.</summary>
public partial class ItemManager
{
    /// <summary>Karma makes pickaxes break more often, or not at all. While they last, its cards add to these.</summary>
    public int PickaxeExtraCost { get; set; }
    public float PickaxeFreeChance { get; set; }

    public event Action<int>? OnGoldChanged, OnKeysChanged, OnPickaxesChanged;

    public int Gold => Purse?.gold ?? 0;
    public int Keys => Purse?.keys ?? 0;
    public int Pickaxes => Purse?.pickaxes ?? 0;

    static SaveLoadDataManager.InventoryRuntime? Purse => SaveLoadDataManager.Instance?.Runtime.inventory;

    /// <summary>False, and nothing is taken, when there are too few.</summary>
    public bool UseKey(int amount)
    {
        if (Purse is not { } purse || amount <= 0) return true;
        if (purse.keys < amount) return false;
        purse.keys -= amount;
        KeepPurse();
        NotifyKeysChanged();
        return true;
    }

    /// <summary>False, and nothing is taken, when there are too few. Some uses are free, but not without a pickaxe.</summary>
    public bool UsePickaxe(int amount)
    {
        if (Purse is not { } purse || amount <= 0) return true;
        int cost = amount + Math.Max(0, PickaxeExtraCost);
        if (purse.pickaxes < cost) return false;
        if (PickaxeFreeChance > 0 && Game.Of<IChance>().Part() < PickaxeFreeChance) return true;
        // The tutorial never takes the last one, or its next wall would stay closed.
        purse.pickaxes = Math.Max(SaveLoadDataManager.Instance?.CurrentStage == StageType.Tutorial ? 1 : 0, purse.pickaxes - cost);
        KeepPurse();
        NotifyPickaxesChanged();
        return true;
    }

    /// <summary>For amounts that were changed elsewhere.</summary>
    public void NotifyGoldChanged() => OnGoldChanged?.Invoke(Gold);
    public void NotifyKeysChanged() => OnKeysChanged?.Invoke(Keys);
    public void NotifyPickaxesChanged() => OnPickaxesChanged?.Invoke(Pickaxes);

    static void KeepPurse() => SaveLoadDataManager.Instance?.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
}
