using Engine;

/// <summary>
/// Chooses the blessing of an altar among those that the hero may still be offered. A run's seed must always lead to
/// the same offers, so the number of random draws in here, and their order, must never change.
/// </summary>
sealed class AltarDraw(IChance chance, LootTable table)
{
    static BlessingOffers Offers => BlessManager.Instance.Offers;

    /// <summary>The last blessing was newly unlocked, and waited for the altar of the camp to offer it.</summary>
    public bool IsFromUnlocks { get; private set; }

    /// <summary>
    /// A blessing from the pool that the stage has for this hero. Without such a pool, any that is unlocked.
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

    /// <summary>What the camp offers: newly unlocked blessings first, and then those of a high tier.</summary>
    public Bless? ForCamp(CampPriorities priorities, float chanceOfHighest)
    {
        Bless? waiting = Waiting(priorities);
        IsFromUnlocks = waiting is not null;
        return waiting ?? HighTier(chanceOfHighest);
    }

    /// <summary>
    /// Of the newly unlocked blessings, those that a boss has left come first, then those that the player has paid for,
    /// then the rest. What was paid for is offered even if it is of no use to a newcomer; of the rest he gets what is.
    /// Whatever would do nothing for this hero waits for another one.
    /// </summary>
    Bless? Waiting(CampPriorities priorities)
    {
        return Pick(Collect(blessing => blessing.IsBossBlessing && Waits(blessing)))
            ?? priorities
                .Paid.Select(DataManager.Instance.ItemDB.GetItemByID)
                .OfType<Bless>()
                .FirstOrDefault(static blessing =>
                    !BlessingOffers.IsInVain(blessing) && Offers.MayBeDrawn(blessing, allowDiscardedFallback: true)
                )
            ?? Pick(Highest(Collect(blessing => Waits(blessing) && !BlessingOffers.IsUselessToNewcomer(blessing))));

        bool Waits(Bless blessing) =>
            priorities.Waiting.Contains(blessing.itemID) && !BlessingOffers.IsInVain(blessing);
    }

    /// <summary>In the camp a high tier is likelier than in a run.</summary>
    Bless? HighTier(float chanceOfHighest)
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

    /// <summary>Only for entries that <see cref="Collect"/> has found: those are all blessings.</summary>
    static BlessUnlockTier TierOf(LootTableEntry entry) => ((Bless)entry.item!).unlockTier;

    Bless? Pick(List<LootTableEntry> entries) => chance.PickByWeight(entries, entry => entry.weight)?.item as Bless;
}
