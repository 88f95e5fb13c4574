using Engine;

/// <summary>
/// Chooses the blessing of an altar among those that the hero may still be offered. How many numbers it draws, and in
/// which order, decides what a run offers, so nothing here may draw one more.
/// </summary>
sealed class AltarDraw(IChance chance, LootTable table)
{
    static BlessingOffers Offers => BlessManager.Instance.Offers;

    /// <summary>
    /// One of the blessings that the stage keeps for this hero. Where it keeps none, one of all that are unlocked.
    /// </summary>
    public Bless? Available()
    {
        if (SaveLoadDataManager.Instance.CurrentStage != StageType.Camp && OwnPool() is { } own)
        {
            Log.Info(
                "[BlessAltar] using stage character blessing pool. "
                    + $"playerType={GameManager.Instance.currentPlayerType} curated={own.Count}"
            );
            if (Draw(own, isOpenToAll: true) is { } blessing)
                return blessing;
            Log.Warning(
                "[BlessAltar] stage character blessing pool empty after filters; fell back to altar loot table."
            );
        }
        return Draw(table.dropList, isOpenToAll: false);
    }

    /// <summary>
    /// Among those that wait to be seen first, what a boss has left comes before what was paid for, and that before the
    /// rest. Who has paid gets it, also when it is nothing for newcomers.
    /// </summary>
    public Bless? Waiting(CampPriorities priorities) =>
        Pick(Collect(blessing => blessing.IsBossBlessing && priorities.Waiting.Contains(blessing.itemID)))
        ?? priorities
            .Paid.Select(DataManager.Instance.ItemDB.GetItemByID)
            .OfType<Bless>()
            .FirstOrDefault(static blessing => Offers.MayBeDrawn(blessing, allowDiscardedFallback: true))
        ?? Pick(Highest(Collect(blessing => priorities.Waiting.Contains(blessing.itemID))));

    /// <summary>In the camp a high tier is likelier than in a run.</summary>
    public Bless? HighTier(float chanceOfHighest)
    {
        List<LootTableEntry> highest = Highest(Collect(_ => true));
        if (highest.Count == 0 || TierOf(highest[0]) < BlessUnlockTier.Tier3)
            return Pick(highest);
        bool isHighest = chance.NextDouble() < chanceOfHighest;
        List<LootTableEntry> second = isHighest
            ? []
            : Collect(blessing => blessing.unlockTier == BlessUnlockTier.Tier2);
        return Pick(second.Count > 0 ? second : highest);
    }

    static List<LootTableEntry>? OwnPool() =>
        StageManager.Instance.TryGetActiveCharacterOfferPool(
            GameManager.Instance.currentPlayerType,
            out StageCharacterOfferPool? pool
        ) && pool.HasBlessingPool
            ? pool.CollectBlessingPool().ConvertAll(blessing => new LootTableEntry { item = blessing })
            : null;

    Bless? Draw(IReadOnlyList<LootTableEntry> from, bool isOpenToAll) =>
        Pick(Eligible(from, allowsDiscarded: false, isOpenToAll))
        ?? Pick(Eligible(from, allowsDiscarded: true, isOpenToAll));

    /// <summary>Blessings that were lost or refused come again only when nothing else is left.</summary>
    List<LootTableEntry> Collect(Predicate<Bless> filter)
    {
        List<LootTableEntry> fresh = Eligible(table.dropList, allowsDiscarded: false, isOpenToAll: false, filter);
        return fresh.Count > 0 ? fresh : Eligible(table.dropList, allowsDiscarded: true, isOpenToAll: false, filter);
    }

    static List<LootTableEntry> Eligible(
        IReadOnlyList<LootTableEntry> from,
        bool allowsDiscarded,
        bool isOpenToAll,
        Predicate<Bless>? filter = null
    ) =>
        [
            .. from.Where(entry =>
                entry.item is Bless blessing
                && Offers.MayBeDrawn(blessing, allowsDiscarded, isOpenToAll)
                && filter?.Invoke(blessing) != false
            ),
        ];

    static List<LootTableEntry> Highest(List<LootTableEntry> entries)
    {
        BlessUnlockTier highest = entries.Count == 0 ? BlessUnlockTier.None : entries.Max(TierOf);
        return entries.FindAll(entry => TierOf(entry) == highest);
    }

    /// <summary>Asked only of what was collected, which is all blessings.</summary>
    static BlessUnlockTier TierOf(LootTableEntry entry) => ((Bless)entry.item!).unlockTier;

    Bless? Pick(List<LootTableEntry> entries) => chance.PickByWeight(entries, entry => entry.weight)?.item as Bless;
}
