using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;

/// <summary>
/// The coins of events that foes drop. <see cref="EventLoot"/> asks here before one drops, and reports when one is
/// picked up. When two events use the same coin, it counts for neither.
/// </summary>
public static partial class GenericEventRuntime
{
    public static bool IsEventCurrency([NotNullWhen(true)] Item? item)
    {
        if (item is null)
            return false;
        foreach (GenericEventResources one in EventRunKeeper.Registry.resources)
            if (one.currencyItem?.itemID == item.itemID)
                return true;
        return false;
    }

    /// <summary>Coins of events drop only from foes, and only while an event counts them.</summary>
    public static bool AllowLootEntry(Item item, bool isMonsterDrop) =>
        !IsEventCurrency(item) || (isMonsterDrop && PickupRun(item) is not null);

    public static bool HasActiveMonsterDrop(LootTable? table)
    {
        foreach (LootTableEntry entry in table?.dropList ?? [])
            if (PickupRun(entry.item) is not null)
                return true;
        return false;
    }

    /// <summary>How many coins each foe drops; 0 when that is left to chance.</summary>
    public static int ResolveGuaranteedMonsterDropAmount(Item item) =>
        Math.Max(0, PickupRun(item)?.status.monsterDropAmount ?? 0);

    public static bool TryGetMonsterDropWeights(Item item, out float dropWeight, out float emptyWeight)
    {
        dropWeight = 0;
        emptyWeight = 0;
        return PickupRun(item)?.status.TryGetMonsterDropWeights(out dropWeight, out emptyWeight) == true;
    }

    /// <summary>How many coins appear on the floor when a foe drops some.</summary>
    public static int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        PickupRun(item) is not { } run ? 0
        : run.status.UsesIndividualMonsterDrops ? ClampMonsterDropCount(item, Math.Max(1, multiplier))
        : 1;

    /// <summary>
    /// Limits a drop to what the player may still collect today. Coins that lie on the floor count already.
    /// </summary>
    public static int ClampMonsterDropCount(Item item, int requested) =>
        PickupRun(item) is { } run
            ? GenericEventDropReservation.Clamp(requested, run.RoomToday(Keeper.Runs), run.eventId, run.runId)
            : 0;

    /// <param name="instance">The coin, which lies in the room from now on.</param>
    public static void TrackMonsterDrop(Item item, SceneObject instance)
    {
        if (PickupRun(item) is { status.UsesIndividualMonsterDrops: true } run)
            GenericEventDropReservation.Reserve(instance, run.eventId, run.runId);
    }

    /// <param name="multiplier">
    /// How much the coin counts, in events where each one on the floor stands for several.
    /// </param>
    /// <returns>False when the coin doesn't count.</returns>
    public static bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey)
    {
        if (PickupRun(item) is not { } run)
            return false;
        string key =
            lootObjectKey.Length > 0 ? "loot:" + lootObjectKey
            : spawnSeq >= 1 ? "spawn:" + spawnSeq.ToString(CultureInfo.InvariantCulture)
            : "";
        int amount = run.status.UsesIndividualMonsterDrops ? 1 : Math.Max(1, multiplier);
        amount = (int)Math.Min(amount, run.RoomToday(Keeper.Runs));
        List<string> counted = SaveLoadDataManager.Instance.ActiveRun.countedDrops;
        if (counted.Contains(key) || !run.TryRecordMonsterDrop(amount, key))
            return false;
        counted.Add(key);
        Keeper.Save();
        return true;
    }

    /// <summary>Lists each event whose drops count in this run, for the gauge.</summary>
    public static void GetMonsterDropProgress(List<MonsterDropProgress> results)
    {
        results.Clear();
        if (Keeper.CountingRun is not { } current)
            return;
        List<GenericEventRunSession> runs = Keeper.Runs;
        foreach (GenericEventRunSession run in runs)
        {
            bool counts =
                run.runId == current && run.HasMonsterDropProgress && !run.status.HasEnded(DailyResetPolicy.NowUtcMs);
            if (counts && !Has(results, run.eventId) && EventRunKeeper.Registry.Find(run.status) is { } resources)
                results.Add(new(run.eventId, resources, run.GetMonsterDropDisplayCount(runs), run.status.dailyDropCap));
        }
    }

    /// <summary>What a run has brought, also once it has ended.</summary>
    public static IEnumerable<RewardPopup.RewardItemData> CountDrops(string runId)
    {
        foreach (GenericEventRunSession run in Keeper.Runs)
            if (
                run.runId == runId
                && run.dropCount > 0
                && EventRunKeeper.Registry.Find(run.status)?.currencyItem is { } coin
            )
                yield return new((ItemIDType)coin.itemID, run.dropCount);
    }

    static bool Has(List<MonsterDropProgress> results, string eventId)
    {
        foreach (MonsterDropProgress one in results)
            if (one.eventId == eventId)
                return true;
        return false;
    }

    /// <summary>The session that counts this coin now; null when there is none, or more than one.</summary>
    static GenericEventRunSession? PickupRun(Item? item)
    {
        if (Keeper.CountingRun is not { } current)
            return null;
        List<GenericEventRunSession> runs = Keeper.Runs;
        GenericEventRunSession? found = null;
        foreach (GenericEventRunSession run in runs)
        {
            if (
                run.runId != current
                || !run.CanCollectMonsterDrops
                || !GenericEventResources.IsNumberOf(item, run.status.currencyItemId)
            )
                continue;
            if (found is not null)
                return null;
            found = run;
        }
        return found is not null && !found.status.HasEnded(DailyResetPolicy.NowUtcMs) && found.RoomToday(runs) > 0
            ? found
            : null;
    }

    public readonly record struct MonsterDropProgress(
        string eventId,
        GenericEventResources resources,
        int count,
        int cap
    );
}
