using Engine;

/// <summary>
/// The goods on Hazel's counter. They are drawn after each homecoming, when something has changed her goods while the
/// shop was closed, and once more when the player asks for others. Until then the counter stays as it is, with the bare
/// cushions of what was bought.
/// </summary>
public sealed class KarmaCounter(KarmaManager karma)
{
    const int MostBlessings = 2;

    readonly List<KarmaOffer> _offers = [];
    readonly Dictionary<KarmaShopConsumableType, int> _purchases = [];

    /// <summary>
    /// Only one ticket is sold after each homecoming, and whoever starts the game in the shop may have had his.
    /// </summary>
    bool _isTicketSold = true;

    public IReadOnlyList<KarmaOffer> Offers => _offers;
    public bool WasRerolled { get; private set; }

    /// <summary>On the first visit, after the first death, only one gift lies there, in the middle.</summary>
    public static bool IsGift => !SaveLoadDataManager.Instance.IsDeathTutorialDone;

    /// <summary>True when the player can pay for anything that lies there.</summary>
    public bool IsWorthALook => _offers.Exists(offer => offer.IsThere && offer.Cost <= karma.CurrentKarmaPoints);

    /// <summary>False until the gift of the first visit is taken.</summary>
    public bool MayLeave => !IsGift || !IsWorthALook;

    /// <summary>
    /// Call it when the player comes to the counter. It gets new goods, unless those of his last visit still count.
    /// </summary>
    public void Lay(int places)
    {
        if (_offers.Count > 0 && !karma.SessionResetPending)
            return;
        if (karma.SessionResetPending)
            _isTicketSold = false;
        Clear();
        karma.ConsumeSessionResetPending();
        Draw(places);
    }

    public void Reroll(int places)
    {
        WasRerolled = true;
        Draw(places);
    }

    /// <summary>Clears the counter, so that it is laid anew for the next visit.</summary>
    public void Clear()
    {
        _offers.Clear();
        _purchases.Clear();
        WasRerolled = false;
    }

    /// <summary>False when the player can't have the offer, which then stays as it is.</summary>
    public bool TryBuy(KarmaOffer offer)
    {
        if (!offer.IsThere || !offer.TryBuy())
            return false;
        offer.IsSold = offer is not StatOffer || IsGift;
        if (offer is not ConsumableOffer { Type: var type })
            return true;
        _purchases[type] = _purchases.GetValueOrDefault(type) + 1;
        _isTicketSold |= type == KarmaShopConsumableType.EquipmentGachaNormal;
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
        chance.Shuffle(others);
        _offers.AddRange(others.Take(places - _offers.Count));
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
            && !(_isTicketSold && sold.type == KarmaShopConsumableType.EquipmentGachaNormal)
        let purchases = _purchases.GetValueOrDefault(sold.type)
        where sold.levelCosts.Count == 0 || purchases < sold.levelCosts.Count
        select new ConsumableOffer(karma, sold, purchases);
}
