/// <summary>Which blessings the account has unlocked. Only these can be offered.</summary>
public partial class KarmaManager
{
    /// <summary>The id of a blessing that only the merchant in a run sells.</summary>
    public const int PurificationPotionBlessId = (int)ItemIDType.PurificationPotion;

    public LockedBlessings Locked => field ??= new(this);

    public static bool IsBlessingUnlockedForSpawnStatic(Bless bless) =>
        !RunContentPolicyRuntimeService.IsBlessDisabled(bless.itemID) && IsBlessingUnlocked(bless);

    public static bool IsBlessingUnlocked(Bless blessing) =>
        blessing.unlockTier <= BlessUnlockTier.Tier1
        || SaveLoadDataManager.Instance.Server.unlockedBlessingItemIds.Contains(blessing.itemID);

    /// <summary>
    /// Unlocks a blessing that a stage has offered to its hero. Blessings of bosses stay locked until the boss is
    /// beaten.
    /// </summary>
    public bool GrantBlessUnlockFromStageOfferPool(int blessItemId)
    {
        if (
            DataManager.Instance.ItemDB.GetItemByID(blessItemId) is not Bless blessing
            || IsResonanceStoneBlessId(blessItemId)
        )
            return false;
        if (IsBlessingUnlocked(blessing))
            return true;
        if (blessing.IsBossBlessing)
            return false;
        Locked.Open(blessing);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    /// <summary>Call it when a blessing was taken from an altar: that unlocks another one.</summary>
    /// <param name="acquiredBlessItemId">The blessing that was taken.</param>
    public bool TryUnlockNextLowestTierBlessFromShrine(out Bless? unlockedBless, int acquiredBlessItemId) =>
        Locked.TryOpenNext(acquiredBlessItemId, out unlockedBless);

    // On Hazel's counter.

    /// <summary>The entries that could still unlock a blessing.</summary>
    public List<BlessUnlockShopEntry> GetVisibleBlessUnlockShopEntries() =>
        [.. shopCatalog.blessUnlocks.Where(sold => Locked.Candidates(sold).Count > 0)];
}
