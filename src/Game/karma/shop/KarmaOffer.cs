/// <summary>One thing on Hazel's counter.</summary>
public abstract class KarmaOffer(ShopEntry entry)
{
    public ShopEntry Entry => entry;

    /// <summary>The cushion of a sold offer stays bare until the counter is laid anew.</summary>
    public bool IsSold { get; set; }

    /// <summary>The player has some of it for his next run, and can have more.</summary>
    public virtual bool IsOwned => false;

    /// <summary>The player would pay for nothing, so it isn't laid out.</summary>
    public virtual bool IsInVain => false;

    /// <summary>It still lies there for the player to buy.</summary>
    public bool IsThere => !IsSold && !IsGone;

    /// <summary>The price in karma levels.</summary>
    public abstract int Cost { get; }

    /// <summary>Fills the blank in the texts of the offer.</summary>
    public abstract int Amount { get; }

    /// <summary>False, and nothing has changed, when the player can't have it.</summary>
    public abstract bool TryBuy();

    public abstract KarmaOfferSave ToSave();

    /// <summary>There is no more of it, whether this offer was sold or not.</summary>
    protected virtual bool IsGone => false;
}

/// <summary>The next level of a stat. The offer stays on the counter after a purchase, and may cost more.</summary>
public sealed class StatOffer(KarmaManager karma, StatShopEntry sold) : KarmaOffer(sold)
{
    public override bool IsOwned => karma.GetShopPermanentLevel(sold.type) > 0;
    public override bool IsInVain =>
        sold.type == KarmaShopStatType.ChargeTime && !HeroRecords.HasSkill(GameManager.Instance.currentPlayerType);
    public override int Cost => karma.GetNextCost(sold.type);

    /// <summary>In points for health and attack, and in percent for all others.</summary>
    public override int Amount => Math.Abs(BoughtLevels.PointsOf(sold.type, Next) ?? sold.PercentOf(Next));

    float Next => sold.ValueAfter(karma.GetShopPermanentLevel(sold.type));

    public override bool TryBuy() => karma.Levels.TryBuy(sold.type);

    public override KarmaOfferSave ToSave() => new() { stat = sold.type, isSold = IsSold };

    protected override bool IsGone => karma.IsStatUpgradeMaxed(sold.type);
}

/// <param name="purchases">
/// How often the player had bought such goods on this visit when the offer was laid out.
/// </param>
public sealed class ConsumableOffer(KarmaManager karma, ConsumableShopEntry sold, int purchases) : KarmaOffer(sold)
{
    public KarmaShopConsumableType Type => sold.type;
    public override int Cost => sold.OfferAfter(purchases).Cost;
    public override int Amount => sold.OfferAfter(purchases).Quantity;

    /// <summary>Those of the larger board stay: see <see cref="KarmaGoods.TryLiftCurses"/>.</summary>
    public override bool IsInVain =>
        sold.type == KarmaShopConsumableType.CurseCount && BingoManager.Instance.currentBingoSize == BingoSize.Size4x4;

    public override bool TryBuy() => karma.Goods.TryBuy(sold.type, Amount, Cost);

    public override KarmaOfferSave ToSave() =>
        new()
        {
            consumable = sold.type,
            purchases = purchases,
            isSold = IsSold,
        };
}

/// <summary>A blessing that the player has never seen.</summary>
public sealed class BlessingOffer(KarmaManager karma, BlessUnlockShopEntry sold) : KarmaOffer(sold)
{
    public BlessUnlockTier Tier => sold.randomUnlockFromTier;
    public override int Cost => LockedBlessings.CostOf(sold);
    public override int Amount => 1;

    public override bool TryBuy() => karma.Locked.TryBuy(sold, Cost);

    public override KarmaOfferSave ToSave() =>
        new() { blessing = KarmaManager.GetBlessUnlockCatalogKey(sold), isSold = IsSold };

    protected override bool IsGone => karma.Locked.Candidates(sold).Count == 0;
}
