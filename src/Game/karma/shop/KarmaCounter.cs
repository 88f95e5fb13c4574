using Engine;

/// <summary>
/// The goods on Hazel's counter. They are drawn after each homecoming, when something has changed her goods while the
/// shop was closed, and once more when the player asks for others. Until then the counter stays as it is, with the bare
/// cushions of what was bought, also when the game is closed in between.
/// </summary>
public sealed class KarmaCounter(KarmaManager karma)
{
    const int MostBlessings = 2;

    readonly List<KarmaOffer> _offers = [];

    public IReadOnlyList<KarmaOffer> Offers => _offers;
    public bool WasRerolled => Saved.wasRerolled;

    /// <summary>On the first visit, after the first death, only one gift lies there, in the middle.</summary>
    public static bool IsGift => !SaveLoadDataManager.Instance.IsDeathTutorialDone;

    /// <summary>True when the player can pay for anything that lies there.</summary>
    public bool IsWorthALook => _offers.Exists(offer => offer.IsThere && offer.Cost <= karma.CurrentKarmaPoints);

    /// <summary>False until the gift of the first visit is taken.</summary>
    public bool MayLeave => !IsGift || !IsWorthALook;

    static KarmaCounterSave Saved => SaveLoadDataManager.Instance.ActiveRun.karmaCounter;

    /// <summary>
    /// Call it when the player comes to the counter. It gets new goods, unless those of his last visit still count.
    /// </summary>
    public void Lay(int places)
    {
        if (karma.SessionResetPending)
        {
            Saved.isTicketSold = false;
            Clear();
            karma.ConsumeSessionResetPending();
        }
        if (_offers.Count > 0)
            return;
        _offers.AddRange(Saved.offers.Select(Restore).OfType<KarmaOffer>());
        if (_offers.Count == 0)
            Draw(places);
    }

    public void Reroll(int places)
    {
        Saved.wasRerolled = true;
        Draw(places);
    }

    /// <summary>Clears the counter, so that it is laid anew for the next visit.</summary>
    public void Clear()
    {
        _offers.Clear();
        Saved.offers.Clear();
        Saved.purchases.Clear();
        Saved.wasRerolled = false;
    }

    /// <summary>False when the player can't have the offer, which then stays as it is.</summary>
    public bool TryBuy(KarmaOffer offer)
    {
        if (!offer.IsThere || !offer.TryBuy())
            return false;
        offer.IsSold = offer is not StatOffer || IsGift;
        if (offer is ConsumableOffer { Type: var type })
        {
            Saved.purchases.Add(type);
            Saved.isTicketSold |= type == KarmaShopConsumableType.EquipmentGachaNormal;
        }
        // The disk gets this save in place of that of the purchase, so it never has one without the other.
        Keep();
        return true;
    }

    void Draw(int places)
    {
        _offers.Clear();
        KarmaShopCatalog catalog = karma.shopCatalog;
        if (IsGift)
        {
            StatShopEntry? gift = catalog.statUpgrades.Find(static sold => sold.type == KarmaShopStatType.Hp)
                ?? catalog.statUpgrades.FirstOrDefault();
            if (gift is not null)
                _offers.Add(new StatOffer(karma, gift) { IsSold = karma.GetShopPermanentLevel(gift.type) > 0 });
            return;
        }
        IChance chance = Game.Of<IChance>();
        DrawBlessings(chance);
        List<KarmaOffer> others =
        [
            .. karma.GetVisibleStatShopEntries().Select(sold => new StatOffer(karma, sold)),
            .. Consumables(catalog),
        ];
        others.RemoveAll(static offer => offer.IsInVain);
        chance.Shuffle(others);
        _offers.AddRange(others.Take(places - _offers.Count));
        Keep();
    }

    /// <summary>The one gift needs no record: it is gone when the player has its level.</summary>
    void Keep()
    {
        if (IsGift)
            return;
        Saved.offers = _offers.ConvertAll(static offer => offer.ToSave());
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Null for goods that Hazel no longer has.</summary>
    KarmaOffer? Restore(KarmaOfferSave saved)
    {
        KarmaShopCatalog catalog = karma.shopCatalog;
        KarmaOffer? offer =
            karma.SoldStat(saved.stat) is { } stat ? new StatOffer(karma, stat)
            : catalog.consumables.Find(sold => sold.type == saved.consumable && sold.type != default) is { } consumable
                ? new ConsumableOffer(karma, consumable, saved.purchases)
            : catalog.blessUnlocks.Find(sold => KarmaManager.GetBlessUnlockCatalogKey(sold) == saved.blessing)
                is { } blessing
                ? new BlessingOffer(karma, blessing)
            : null;
        offer?.IsSold = saved.isSold;
        return offer;
    }

    /// <summary>
    /// Draws one blessing of each tier. If there are none of a tier, others may fill up to one or two.
    /// </summary>
    void DrawBlessings(IChance chance)
    {
        List<BlessingOffer> all =
        [
            .. karma
                .GetVisibleBlessUnlockShopEntries()
                .Select(sold => new BlessingOffer(karma, sold))
                .Where(static offer => offer.Cost >= 1),
        ];
        foreach (BlessUnlockTier tier in new[] { BlessUnlockTier.Tier2, BlessUnlockTier.Tier3 })
            if (all.Find(offer => offer.Tier == tier) is { } ofTier)
                Take(ofTier);
        int wanted = chance.Next(1, MostBlessings + 1);
        while (_offers.Count < wanted && all.Count > 0)
            Take(chance.Pick(all));

        void Take(BlessingOffer offer)
        {
            all.Remove(offer);
            _offers.Add(offer);
        }
    }

    /// <summary>What the player may still buy on this visit. Of each kind the first entry counts.</summary>
    IEnumerable<KarmaOffer> Consumables(KarmaShopCatalog catalog) =>
        from sold in catalog.consumables.DistinctBy(static sold => sold.type)
        where
            sold.type != KarmaShopConsumableType.None
            && !(Saved.isTicketSold && sold.type == KarmaShopConsumableType.EquipmentGachaNormal)
        let purchases = Saved.purchases.Count(bought => bought == sold.type)
        where sold.levelCosts.Count == 0 || purchases < sold.levelCosts.Count
        select new ConsumableOffer(karma, sold, purchases);
}
