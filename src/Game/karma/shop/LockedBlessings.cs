using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The blessings that the account hasn't unlocked yet. Hazel sells them, each blessing that is taken from an altar
/// unlocks another one, and stages unlock those that they offer. Blessings of bosses and resonance stones are won
/// elsewhere.
/// </summary>
public sealed class LockedBlessings(KarmaManager karma)
{
    const float BannerSeconds = 3;

    /// <summary>The locked blessings of a tier that altars may draw, in the order of their list.</summary>
    /// <param name="except">The id of a blessing that is left out.</param>
    public List<Bless> Of(BlessUnlockTier tier, int except = 0) =>
        [
            .. DataManager
                .Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool)
                .dropList.Select(static entry => entry.item)
                .OfType<Bless>()
                .Where(blessing => blessing.unlockTier == tier && blessing.itemID != except && IsLocked(blessing)),
        ];

    /// <summary>Unlocks the blessing in the save, and leaves a message for the server.</summary>
    public void Open(Bless blessing)
    {
        SaveLoadDataManager.Instance.Server.unlockedBlessingItemIds.Add(blessing.itemID);
        // One message for each blessing, however often it is met.
        if (AuthRuntimeContext.Uid.Length > 0)
            DurableOutboundQueue.Leave(
                QueueItemType.BlessSetUnlock,
                $"blessUnlockLocal:{blessing.itemID}",
                new DurableOutboundQueue.BlessSetUnlockPayload { blessItemId = blessing.itemID }
            );
    }

    /// <summary>
    /// Unlocks a blessing in return for one that was taken from an altar, from the lowest tier that still has any.
    /// </summary>
    public bool TryOpenNext(int taken, out Bless? opened)
    {
        opened = null;
        List<Bless> locked = Of(BlessUnlockTier.Tier2, taken);
        if (locked.Count == 0)
            locked = Of(BlessUnlockTier.Tier3, taken);
        if (locked.Count == 0)
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        opened = Pick(locked);
        Open(opened);
        save.CampPriorities.AddOpened(opened.itemID);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        karma.NotifyShopStateChanged();
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        popups.Run(Co_TellInTurn(popups, opened));
        return true;
    }

    public bool TryBuy(BlessUnlockShopEntry sold, int price)
    {
        if (Candidates(sold) is not { Count: > 0 } locked || price <= 0)
            return false;
        Bless opened = Pick(locked);
        return karma.Trade.TryBuy(
            price,
            () =>
            {
                Open(opened);
                // The altar of the camp shows it first.
                SaveLoadDataManager.Instance.CampPriorities.AddPaid(opened.itemID);
                return true;
            },
            () =>
                Tell(
                    opened,
                    opened.unlockTier == BlessUnlockTier.Tier3
                        ? "KarmaShop_UnlockBlessing3_Info"
                        : "KarmaShop_UnlockBlessing2_Info"
                )
        );
    }

    /// <summary>The blessings that this entry could unlock.</summary>
    public List<Bless> Candidates(BlessUnlockShopEntry sold)
    {
        if (sold.randomUnlockFromTier is BlessUnlockTier.Tier2 or BlessUnlockTier.Tier3)
            return Of(sold.randomUnlockFromTier);
        var named = DataManager.Instance.ItemDB.GetItemByID(sold.targetBlessId) as Bless;
        return named is { unlockTier: BlessUnlockTier.Tier2 or BlessUnlockTier.Tier3 } && IsLocked(named)
            ? [named]
            : [];
    }

    /// <summary>An entry without a price costs as much as its tier.</summary>
    public static int CostOf(BlessUnlockShopEntry sold) =>
        sold.levelCosts.Count > 0
            ? sold.FirstCost
            : (DataManager.Instance.ItemDB.GetItemByID(sold.targetBlessId) as Bless)?.unlockTier switch
            {
                BlessUnlockTier.Tier2 => 1,
                BlessUnlockTier.Tier3 => 2,
                _ => 0,
            };

    /// <summary>
    /// What this hero can use comes first: the altar of the camp keeps the rest back for another one.
    /// </summary>
    static Bless Pick(List<Bless> locked) =>
        Game.Of<IChance>().Pick(locked.Exists(IsOfUse) ? locked.FindAll(IsOfUse) : locked);

    static bool IsOfUse(Bless blessing) => !BlessingOffers.IsInVain(blessing);

    /// <summary>False for a blessing that is unlocked, that was seen before, or that is won elsewhere.</summary>
    static bool IsLocked(Bless blessing) =>
        !blessing.IsBossBlessing
        && !KarmaManager.IsResonanceStoneBlessId(blessing.itemID)
        && !KarmaManager.IsBlessingUnlocked(blessing)
        && !SaveLoadDataManager.Instance.Server.discoveredBlessingItemIds.Contains(blessing.itemID);

    /// <summary>
    /// The player still lays the blessing that he has taken, and then reads what it brings. So the banner says that
    /// this is another one, and where he gets it. It comes again if a popup has hidden it at once.
    /// </summary>
    static IEnumerator Co_TellInTurn(PopupCanvasManager popups, Bless opened)
    {
        BlessingUnlockBannerUI banner = popups.banners.blessingUnlockBanner;
        do
        {
            yield return popups.messages.Co_WaitForTurn();
            Tell(opened, "blessing.unlocks-another");
            yield return Wait.While(() => banner.IsActive, BannerSeconds / 2);
        } while (!banner.IsActive);
    }

    static void Tell(Bless opened, string words) =>
        PopupCanvasManager.Instance.ShowBlessingUnlockedBanner(
            opened.itemIcon,
            words,
            BannerSeconds,
            Game.Of<Texts>().Of(opened.localizedName)
        );
}
