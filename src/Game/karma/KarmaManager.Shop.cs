/// <summary>What Hazel sells for the karma of a run, and what it does in the next one.</summary>
public partial class KarmaManager
{
    public KarmaShopCatalog shopCatalog = new();

    /// <summary>Other goods lie on the counter, or other prices hang there.</summary>
    public event Action? OnShopStateChanged;

    public KarmaTrade Trade => field ??= new(this);
    public BoughtLevels Levels => field ??= new(this);
    public KarmaShield Shield => field ??= new(this);
    public KarmaGoods Goods => field ??= new(this);
    public KarmaAccount Account => field ??= new(this);

    /// <summary>The hero came home, or somebody else plays, and the counter hasn't been laid anew since then.</summary>
    public bool SessionResetPending { get; private set; }

    // The counter.

    public int GetNextCost(KarmaShopStatType type) => Levels.CostOfNext(type);

    public bool IsStatUpgradeMaxed(KarmaShopStatType type) => Levels.IsHighest(type);

    /// <summary>0 outside of normal runs, which alone feel it.</summary>
    public int GetShopPermanentLevel(KarmaShopStatType type) => Levels.Of(type);

    /// <summary>The upgrades that can still be raised.</summary>
    public List<StatShopEntry> GetVisibleStatShopEntries() =>
        [
            .. shopCatalog.statUpgrades.Where(sold =>
                sold.type != KarmaShopStatType.None && !IsStatUpgradeMaxed(sold.type)
            ),
        ];

    public Task<bool> TryBuyStatUpgradeAsync(KarmaShopStatType type) => Task.FromResult(Levels.TryBuy(type));

    /// <param name="priceOverride">Below 0 for the first price.</param>
    public Task<bool> TryBuyConsumableAsync(KarmaShopConsumableType type, int quantity, int priceOverride) =>
        Task.FromResult(Goods.TryBuy(type, quantity, priceOverride));

    public bool TrySpendKarmaPoints(int amount, bool save, bool emitEvent) => Gauge.TrySpend(amount, save, emitEvent);

    public void RefundKarmaPointsSyncRunSave(int pointCost) => Gauge.AddLevels(pointCost, save: true, emitEvent: true);

    public void ConsumeSessionResetPending() => SessionResetPending = false;

    public void NotifyShopStateChanged() => OnShopStateChanged?.Invoke();

    internal StatShopEntry? SoldStat(KarmaShopStatType type) =>
        type == KarmaShopStatType.None ? null : shopCatalog.statUpgrades.FindLast(sold => sold.type == type);

    // What it does.

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) => Levels.ApplyTo(stats);

    /// <param name="refillLayersToTarget">Also gives back what was broken.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) =>
        Shield.Sync(player, refillLayersToTarget);

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetKarmaShieldContributionForSave() => Shield.Given;

    /// <summary>
    /// The hero has come home: what he had bought is used up, but for curses that are still to be lifted.
    /// </summary>
    public void ClearSessionPermanents()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        RunInventory bought = save.ActiveRun.inventory;
        BoughtLevels.Clear(bought);
        bought.karmaShopGrantGold = 0;
        bought.karmaShopGrantKeys = 0;
        bought.karmaShopGrantPickaxes = 0;
        bought.karmaShopPendingResonanceStones = 0;
        bought.karmaShopSessionShieldAmount = 0;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        FeelPurchases();
        SessionResetPending = true;
        NotifyShopStateChanged();
    }

    /// <summary>What was bought, or is used up, changes the hero at once.</summary>
    internal void FeelPurchases()
    {
        NotifyPermanentKarmaChanged();
        if (GameManager.Instance.ActivePlayer is { } hero)
            Shield.Sync(hero, refills: true);
        else
            Shield.Clear();
        Goods.TryLiftCurses();
        SaveLoadDataManager.Instance.SyncRuntimeRunCurrencyFromActiveRun();
        ItemManager.Instance.BootFromSave(true);
    }
}
