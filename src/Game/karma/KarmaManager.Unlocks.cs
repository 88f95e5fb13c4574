using OutGame.Backend;

/// <summary>The blessings that the account has unlocked, and that offers may contain.</summary>
public partial class KarmaManager
{
    /// <summary>The shop alone sells it.</summary>
    public const int PurificationPotionBlessId = 1078;

    public static bool IsBlessingUnlockedForSpawnStatic(Bless? bless) =>
        bless is not null && !RunContentPolicyRuntimeService.IsBlessDisabled(bless.itemID) && IsBlessingUnlocked(bless);

    /// <summary>Whoever meets a blessing that his stage keeps for his hero has it from then on. Those of bosses are won only from them.</summary>
    public static bool GrantBlessUnlockFromStageOfferPool(int blessItemId)
    {
        if (DataManager.Instance?.ItemDB?.GetItemByID(blessItemId) is not Bless blessing || IsResonanceStoneBlessId(blessItemId) || SaveLoadDataManager.Instance is not { } save) return false;
        if (blessing.IsBossBlessing || IsBlessingUnlocked(blessing)) return IsBlessingUnlocked(blessing);
        save.Server.unlockedBlessingItemIds.Add(blessItemId);
        // One message for each blessing, however often it is met.
        if (PurseCalls.Uid.Length > 0) PurseCalls.Leave(QueueItemType.BlessSetUnlock, $"blessUnlockLocal:{blessItemId}", new DurableOutboundQueue.BlessSetUnlockPayload { blessItemId = blessItemId });
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }

    static bool IsBlessingUnlocked(Bless blessing) =>
        blessing.unlockTier <= BlessUnlockTier.Tier1 || SaveLoadDataManager.InstanceOrNone?.Server.unlockedBlessingItemIds.Contains(blessing.itemID) == true;
}
