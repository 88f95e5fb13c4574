using Engine;

/// <summary>The gold, keys and pickaxes that the hero of a run carries.</summary>
public partial class ItemManager
{
    public int PickaxeExtraCost => KarmaRuntimeModifiers.Tuning.PickaxeExtraCost;
    public float PickaxeFreeChance => KarmaRuntimeModifiers.Tuning.PickaxeFreeChance;

    public event Action<int>? OnGoldChanged,
        OnKeysChanged,
        OnPickaxesChanged;

    /// <summary>Raised when a use costs more pickaxes than usual, even if there are too few.</summary>
    public event Action? OnExtraPickaxesAsked;

    public int Gold => Purse.gold;
    public int Keys => Purse.keys;
    public int Pickaxes => Purse.pickaxes;

    static SaveLoadDataManager.InventoryRuntime Purse => SaveLoadDataManager.Instance.Runtime.inventory;

    /// <summary>A negative amount takes gold away, but never more than there is.</summary>
    public void AddGold(int amount)
    {
        if (amount == 0)
            return;
        // A stone may add one more coin to each gain, however large that is.
        bool isOneMore =
            amount > 0
            && StoneManager.Instance.GetEquippedExtraGoldOnGainChance() is > 0 and float chance
            && StoneManager.ShouldGrantExtraGoldOnGain(chance, (float)Game.Of<IChance>().NextDouble());
        int change = isOneMore ? Sum(amount, 1) : amount;
        Purse.gold = Sum(Purse.gold, change);
        AchievementManager.Instance.UpdateProgress(AchievementTriggerType.CollectGold, change);
        KeepPurse();
        NotifyGoldChanged();
    }

    public void AddKeys(int amount)
    {
        if (amount == 0)
            return;
        Purse.keys = Sum(Purse.keys, amount);
        AchievementManager.Instance.UpdateProgress(AchievementTriggerType.CollectKey, amount);
        KeepPurse();
        NotifyKeysChanged();
    }

    public void AddPickaxes(int amount)
    {
        if (amount == 0)
            return;
        Purse.pickaxes = Sum(Purse.pickaxes, amount);
        AchievementManager.Instance.UpdateProgress(AchievementTriggerType.CollectPickaxe, amount);
        KeepPurse();
        NotifyPickaxesChanged();
    }

    /// <summary>False when there isn't enough; then nothing is taken.</summary>
    public bool SpendGold(int amount)
    {
        if (amount <= 0)
            return true;
        if (Purse.gold < amount)
            return false;
        AddGold(-amount);
        RewardUses.Learn(ItemIDType.GoldCoin);
        return true;
    }

    /// <inheritdoc cref="SpendGold"/>
    public bool UseKey(int amount)
    {
        if (amount <= 0)
            return true;
        if (Purse.keys < amount)
            return false;
        AddKeys(-amount);
        RewardUses.Learn(ItemIDType.Key);
        return true;
    }

    /// <summary>
    /// False when there are too few; then nothing is taken. By chance a use may be free, but only if the hero could
    /// have paid for it.
    /// </summary>
    public bool UsePickaxe(int amount)
    {
        if (amount <= 0)
            return true;
        int cost = CostOfPickaxes(amount);
        bool isEnough = Purse.pickaxes >= cost;
        if (isEnough && PickaxeFreeChance > 0 && Game.Of<IChance>().Part() < PickaxeFreeChance)
            return true;
        if (cost > amount && Purse.pickaxes >= amount)
            OnExtraPickaxesAsked?.Invoke();
        if (!isEnough)
            return false;
        // The tutorial never takes the last one, or its next wall would stay closed.
        int least = SaveLoadDataManager.Instance.CurrentStage == StageType.Tutorial ? 1 : 0;
        Purse.pickaxes = Math.Max(least, Purse.pickaxes - cost);
        RewardUses.Learn(ItemIDType.PickAxe);
        KeepPurse();
        NotifyPickaxesChanged();
        return true;
    }

    /// <summary>The number of pickaxes that a use really costs, since a curse can make each use dearer.</summary>
    internal int CostOfPickaxes(int amount) => amount + Math.Max(0, PickaxeExtraCost);

    /// <summary>Called after the amount was changed elsewhere.</summary>
    public void NotifyGoldChanged() => OnGoldChanged?.Invoke(Gold);

    public void NotifyKeysChanged() => OnKeysChanged?.Invoke(Keys);

    public void NotifyPickaxesChanged() => OnPickaxesChanged?.Invoke(Pickaxes);

    static int Sum(int have, int change) => (int)Math.Clamp((long)have + change, 0, int.MaxValue);

    static void KeepPurse() =>
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
}
