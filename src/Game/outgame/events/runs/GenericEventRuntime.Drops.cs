using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;

/// <summary>
/// Coins of events that foes drop. Loot asks here before one falls, and tells when it is picked up. When two events
/// have the same coin, it counts for neither.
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

    /// <summary>Coins of events drop from foes only, and only while they count.</summary>
    public static bool AllowLootEntry(Item item, bool isMonsterDrop)
    {
        if (!IsEventCurrency(item))
            return true;
        return isMonsterDrop && FindBegun(item) is not null;
    }

    public static bool HasActiveMonsterDrop(LootTable? table)
    {
        foreach (LootTableEntry entry in table?.dropList ?? [])
            if (FindBegun(entry.item) is not null)
                return true;
        return false;
    }

    /// <summary>How many fall with each foe; 0 when that is left to chance.</summary>
    public static int ResolveGuaranteedMonsterDropAmount(Item item) =>
        Math.Max(0, FindBegun(item)?.status.monsterDropAmount ?? 0);

    public static bool TryGetMonsterDropWeights(Item item, out float dropWeight, out float emptyWeight)
    {
        dropWeight = 0;
        emptyWeight = 0;
        return FindBegun(item)?.status.TryGetMonsterDropWeights(out dropWeight, out emptyWeight) == true;
    }

    /// <summary>How many pieces fall with one drop.</summary>
    public static int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        PickupRun(item) is not { } run ? 0
        : run.status.UsesIndividualMonsterDrops ? ClampMonsterDropCount(item, Math.Max(1, multiplier))
        : 1;

    /// <summary>Coins on the floor count against the day's number already.</summary>
    public static int ClampMonsterDropCount(Item item, int requested) =>
        PickupRun(item) is not { } run
            ? 0
            : ClampVisibleDropCount(
                requested,
                run.status.dailyDropCap,
                run.CurrentDailyDropCount,
                (int)run.CountUnsettled(Keeper.Runs),
                GenericEventDropReservation.Count(run.eventId, run.runId)
            );

    public static int ClampVisibleDropCount(int requested, int cap, int collected, int unsettled, int visible) =>
        (int)Math.Max(0, Math.Min(Math.Max(0, requested), (long)cap - collected - unsettled - visible));

    /// <param name="instance">The coin, which lies in the room from now on.</param>
    public static void TrackMonsterDrop(Item item, SceneObject instance)
    {
        if (PickupRun(item) is not { status.UsesIndividualMonsterDrops: true } run)
            return;
        (instance.Get<GenericEventDropReservation>() ?? instance.Add(new GenericEventDropReservation())).Bind(
            run.eventId,
            run.runId
        );
    }

    /// <param name="multiplier">How many coins a piece is worth, in events where that isn't always one.</param>
    /// <returns>False when the coin doesn't count.</returns>
    public static bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey)
    {
        if (PickupRun(item) is not { } run)
            return false;
        string key =
            lootObjectKey.Length > 0 ? "loot:" + lootObjectKey
            : spawnSeq >= 1 ? "spawn:" + spawnSeq.ToString(CultureInfo.InvariantCulture)
            : "";
        long room = run.status.dailyDropCap - run.CountUnsettled(Keeper.Runs) - run.CurrentDailyDropCount;
        int amount = (int)Math.Min(run.status.UsesIndividualMonsterDrops ? 1 : Math.Max(1, multiplier), room);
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
        if (!Keeper.IsPlaying)
            return;
        List<GenericEventRunSession> runs = Keeper.Runs;
        foreach (GenericEventRunSession run in runs)
            if (
                run.runId == Keeper.CurrentRun
                && run.HasMonsterDropProgress
                && !HasEnded(run.status)
                && EventRunKeeper.Registry.TryResolve(
                    run.status.resourceId,
                    run.status.currencyItemId,
                    out GenericEventResources? resources
                )
                && !Has(results, run.eventId)
            )
                results.Add(new(run.eventId, resources, run.GetMonsterDropDisplayCount(runs), run.status.dailyDropCap));
    }

    /// <summary>What a run has brought, also once it has ended.</summary>
    public static IEnumerable<RewardPopup.RewardItemData> CountDrops(string runId)
    {
        foreach (GenericEventRunSession run in Keeper.Ledger?.runs ?? [])
            if (
                run.runId == runId
                && run.dropCount > 0
                && EventRunKeeper.Registry.TryResolve(
                    run.status.resourceId,
                    run.status.currencyItemId,
                    out GenericEventResources? resources
                )
                && resources.currencyItem is { } coin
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

    static bool HasEnded(GenericEventStatus status) =>
        status.endsAtUtcMs > 0 && DailyResetPolicy.NowUtcMs >= status.endsAtUtcMs;

    /// <summary>The run that counts this item. Events begin here at the latest.</summary>
    static GenericEventRunSession? FindBegun(Item? item)
    {
        if (!IsEventCurrency(item))
            return null;
        BeginCurrentRun();
        return PickupRun(item);
    }

    /// <summary>The run that counts this item now; null for none, or for more than one.</summary>
    static GenericEventRunSession? PickupRun(Item item)
    {
        if (!Keeper.IsPlaying)
            return null;
        List<GenericEventRunSession> runs = Keeper.Runs;
        GenericEventRunSession? found = null;
        foreach (GenericEventRunSession run in runs)
        {
            if (
                run.runId != Keeper.CurrentRun
                || !run.CanCollectMonsterDrops
                || !GenericEventResources.IsNumberOf(item, run.status.currencyItemId)
            )
                continue;
            if (found is not null)
                return null;
            found = run;
        }
        return
            found is not null
            && !HasEnded(found.status)
            && found.CountUnsettled(runs) + found.CurrentDailyDropCount < found.status.dailyDropCap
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
