/// <summary>
/// Draws one of the blessings that a hero may find now. Saved runs depend on the random numbers that are drawn here, so
/// neither their count nor their order may change.
/// </summary>
static class BlessingDraw
{
    /// <param name="tiers">
    /// The weight of each tier. If the drawn tier has nothing to offer, another is drawn from those that have
    /// something.
    /// </param>
    public static Bless? Draw(IChance draw, IReadOnlyList<TierWeightEntry> tiers)
    {
        LootTable pool = DataManager.Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool);
        List<Bless> candidates = Eligible(pool, allowsDiscarded: false);
        if (candidates.Count == 0)
            candidates = Eligible(pool, allowsDiscarded: true);
        if (candidates.Count == 0)
            return null;
        return OfTier(tiers)
            ?? OfTier([.. tiers.Where(entry => candidates.Exists(blessing => blessing.unlockTier == entry.tier))])
            ?? draw.Pick(candidates);

        Bless? OfTier(IReadOnlyList<TierWeightEntry> from) =>
            draw.TryPickByWeight(from, entry => entry.weight) is { } chosen
            && candidates.FindAll(blessing => blessing.unlockTier == chosen.tier) is { Count: > 0 } fitting
                ? draw.Pick(fitting)
                : null;
    }

    /// <summary>Draws a blessing of any tier, weighted by <see cref="Bless.altarWeight"/>.</summary>
    public static Bless? Draw(IChance draw)
    {
        LootTable pool = DataManager.Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool);
        return draw.TryPickByWeight(Eligible(pool, allowsDiscarded: false), WeightOf)
            ?? draw.TryPickByWeight(Eligible(pool, allowsDiscarded: true), WeightOf);

        static float WeightOf(Bless blessing) => blessing.altarWeight;
    }

    static List<Bless> Eligible(LootTable pool, bool allowsDiscarded) =>
        [
            .. pool
                .dropList.Select(entry => entry.item)
                .OfType<Bless>()
                .Where(blessing => BlessManager.Instance.Offers.MayBeDrawn(blessing, allowsDiscarded))
                .OrderBy(blessing => blessing.itemID),
        ];
}
