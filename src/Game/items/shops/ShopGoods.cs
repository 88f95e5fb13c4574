/// <summary>The goods that a shop draws from, and their prices.</summary>
[Folder("shops")]
public sealed class ShopGoods : ContentRecord, IChecked
{
    public required LootTable shopItemPool;

    /// <summary>How often one of the places holds a blessing, from 0 to 1.</summary>
    public required float blessingOfferChance;

    /// <summary>The place for the blessing. Left out, it is drawn.</summary>
    public int? fixedBlessingSlotIndex;

    public List<TierWeightEntry> blessingTierWeights = [];
    public required int tier1BlessPrice,
        tier2BlessPrice,
        tier3BlessPrice;

    /// <summary>How often an item costs only a part of its price, and which part. Both lie between 0 and 1.</summary>
    public required float saleChance,
        salePart;

    /// <summary>The price of new goods. The first time they are free.</summary>
    public required int rerollGold;

    /// <summary>Sold in place of a blessing, but only to heroes with a curse on their board.</summary>
    public Bless? cure;

    /// <summary>From 0 to 1.</summary>
    public float cureChance;

    public int GetBlessPriceByTier(BlessUnlockTier tier) =>
        tier switch
        {
            BlessUnlockTier.Tier2 => tier2BlessPrice,
            BlessUnlockTier.Tier3 => tier3BlessPrice,
            _ => tier1BlessPrice,
        };

    public void Check(ContentCheck check)
    {
        check.That(blessingOfferChance is >= 0 and <= 1, blessingOfferChance);
        check.That(cureChance is >= 0 and <= 1, cureChance);
        check.That(saleChance is >= 0 and <= 1, saleChance);
        check.That(salePart is > 0 and <= 1, salePart);
        check.That(rerollGold > 0, rerollGold);
        check.That(tier1BlessPrice > 0, tier1BlessPrice);
        check.That(tier2BlessPrice > 0, tier2BlessPrice);
        check.That(tier3BlessPrice > 0, tier3BlessPrice);
    }
}
