/// <summary>What Hazel sells for the karma of a run, and what her goods do in the next one.</summary>
public partial class KarmaManager
{
    public KarmaShopCatalog shopCatalog = new();

    /// <summary>The goods on the counter or their prices have changed.</summary>
    public event Action? OnShopStateChanged;

    public KarmaTrade Trade => field ??= new(this);
    public BoughtLevels Levels => field ??= new(this);
    public KarmaShield Shield => field ??= new(this);
    public KarmaGoods Goods => field ??= new(this);
    public KarmaAccount Account => field ??= new(this);

    /// <summary>
    /// True when the hero has come home or another account has signed in, until new goods lie on the counter.
    /// </summary>
    public bool SessionResetPending { get; private set; }

    // The counter.

    public int GetNextCost(KarmaShopStatType type) => Levels.CostOfNext(type);

    public bool IsStatUpgradeMaxed(KarmaShopStatType type) => Levels.IsHighest(type);

    /// <summary>0 outside of normal runs, since bought levels work only there.</summary>
    public int GetShopPermanentLevel(KarmaShopStatType type) => Levels.Of(type);

    /// <summary>The upgrades that can still be raised.</summary>
    public List<StatShopEntry> GetVisibleStatShopEntries() =>
        [
            .. shopCatalog.statUpgrades.Where(sold =>
                sold.type != KarmaShopStatType.None && !IsStatUpgradeMaxed(sold.type)
            ),
        ];

    public bool TrySpendKarmaPoints(int amount, bool save, bool emitEvent) => Gauge.TrySpend(amount, save, emitEvent);

    public void RefundKarmaPointsSyncRunSave(int pointCost) => Gauge.AddLevels(pointCost, save: true, emitEvent: true);

    public void ConsumeSessionResetPending() => SessionResetPending = false;

    public void NotifyShopStateChanged() => OnShopStateChanged?.Invoke();

    internal StatShopEntry? SoldStat(KarmaShopStatType type) =>
        type == KarmaShopStatType.None ? null : shopCatalog.statUpgrades.FindLast(sold => sold.type == type);

    // What the goods do.

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) => Levels.ApplyTo(stats);

    /// <param name="refillLayersToTarget">Whether the hero gets back what he has lost of the granted parts.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) =>
        Shield.Sync(player, refillLayersToTarget);

    /// <summary>The part of the hero's shield that isn't saved, because each load grants it again.</summary>
    public int GetKarmaShieldContributionForSave() => Shield.Given;

    /// <summary>
    /// The hero has come home: what he had bought is used up, but for curses that are still to be lifted, and stones
    /// that he hasn't laid, since he had left the camp before its board came.
    /// </summary>
    public void ClearSessionPermanents()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        RunInventory bought = save.ActiveRun.inventory;
        BoughtLevels.Clear(bought);
        bought.karmaShopGrantGold = 0;
        bought.karmaShopGrantKeys = 0;
        bought.karmaShopGrantPickaxes = 0;
        bought.karmaShopSessionShieldAmount = 0;
        save.ActiveRun.karmaCounter = new();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        FeelGoods();
        SessionResetPending = true;
        NotifyShopStateChanged();
    }

    /// <summary>Changes the hero and his board at once after goods were bought.</summary>
    internal void FeelPurchases()
    {
        FeelGoods();
        Goods.TryLiftCurses();
    }

    /// <summary>Without holy water: what is left of it would be poured over the board of the last run.</summary>
    void FeelGoods()
    {
        NotifyPermanentKarmaChanged();
        if (GameManager.Instance.ActivePlayer is { } hero)
            Shield.Sync(hero, refills: true);
        else
            Shield.Clear();
        SaveLoadDataManager.Instance.SyncRuntimeRunCurrencyFromActiveRun();
        ItemManager.Instance.BootFromSave(true);
    }
}
