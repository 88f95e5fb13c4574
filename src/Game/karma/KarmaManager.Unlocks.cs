/// <summary>The blessings that the account has unlocked, and that offers may contain.</summary>
public partial class KarmaManager
{
    /// <summary>The shop alone sells it.</summary>
    public const int PurificationPotionBlessId = 1078;

    public LockedBlessings Locked => field ??= new(this);

    public static bool IsBlessingUnlockedForSpawnStatic(Bless? bless) =>
        bless is not null && !RunContentPolicyRuntimeService.IsBlessDisabled(bless.itemID) && IsBlessingUnlocked(bless);

    public static bool IsBlessingUnlocked(Bless blessing) =>
        blessing.unlockTier <= BlessUnlockTier.Tier1
        || SaveLoadDataManager.Instance.Server.unlockedBlessingItemIds.Contains(blessing.itemID);

    /// <summary>
    /// Whoever meets a blessing that his stage keeps for his hero has it from then on. Those of bosses are won only
    /// from them.
    /// </summary>
    public bool GrantBlessUnlockFromStageOfferPool(int blessItemId)
    {
        if (
            DataManager.Instance.ItemDB.GetItemByID(blessItemId) is not Bless blessing
            || IsResonanceStoneBlessId(blessItemId)
        )
            return false;
        if (blessing.IsBossBlessing || IsBlessingUnlocked(blessing))
            return IsBlessingUnlocked(blessing);
        Locked.Open(blessing);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    /// <summary>A blessing was taken from an altar.</summary>
    /// <param name="acquiredBlessItemId">It doesn't open itself.</param>
    public bool TryUnlockNextLowestTierBlessFromShrine(out Bless? unlockedBless, int acquiredBlessItemId) =>
        Locked.TryOpenNext(acquiredBlessItemId, out unlockedBless);

    // On Hazel's counter.

    /// <summary>The entries that could still open a blessing.</summary>
    public List<BlessUnlockShopEntry> GetVisibleBlessUnlockShopEntries() =>
        [.. shopCatalog.blessUnlocks.Where(sold => Locked.Candidates(sold).Count > 0)];

    /// <summary>Names what is sold: a blessing by its own number, those of a tier by one below 0.</summary>
    public static int GetBlessUnlockCatalogKey(BlessUnlockShopEntry? sold) =>
        sold?.randomUnlockFromTier switch
        {
            BlessUnlockTier.Tier2 => -10902,
            BlessUnlockTier.Tier3 => -10903,
            _ => sold?.targetBlessId ?? 0,
        };

    /// <param name="priceOverride">Below 0 for the usual price.</param>
    public Task<bool> TryBuyBlessUnlockAsync(int catalogKey, int priceOverride) =>
        Task.FromResult(
            shopCatalog.blessUnlocks.FindLast(sold => GetBlessUnlockCatalogKey(sold) == catalogKey) is { } sold
                && Locked.TryBuy(sold, priceOverride >= 0 ? priceOverride : LockedBlessings.CostOf(sold))
        );
}
