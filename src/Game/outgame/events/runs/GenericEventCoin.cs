using System.Globalization;
using Engine;

/// <summary>
/// The coin of an event that the server runs. It falls only from foes, and only while a run counts it. When two events
/// use the same coin, it counts for neither.
/// </summary>
sealed class GenericEventCoin : IEventCoin
{
    readonly Item _item;

    GenericEventCoin(Item item) => _item = item;

    public bool SharesRoll => false;

    public int FromEachFoe => Math.Max(0, Run?.status.monsterDropAmount ?? 0);

    public DropWeights? Weights =>
        Run?.status.TryGetMonsterDropWeights(out float drop, out float nothing) == true ? new(drop, nothing) : null;

    static EventRunKeeper Keeper => Game.Own<EventRunKeeper>();

    /// <summary>What counts the coin now; null when there is none, or more than one.</summary>
    GenericEventRunSession? Run
    {
        get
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
                    || !GenericEventResources.IsNumberOf(_item, run.status.currencyItemId)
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
    }

    /// <summary>Null for whatever isn't the coin of such an event.</summary>
    public static GenericEventCoin? Of(Item? item)
    {
        if (item is null)
            return null;
        foreach (GenericEventResources one in EventRunKeeper.Registry.resources)
            if (one.currencyItem?.itemID == item.itemID)
                return new(item);
        return null;
    }

    public bool MayFall(bool isMonsterDrop) => isMonsterDrop && Run is not null;

    public int CountOfDrop(int times) =>
        Run is not { } run ? 0
        : run.status.UsesIndividualMonsterDrops ? Limit(Math.Max(1, times))
        : 1;

    public int Limit(int requested) =>
        Run is { } run
            ? GenericEventDropReservation.Clamp(requested, run.RoomToday(Keeper.Runs), run.eventId, run.runId)
            : 0;

    public void Track(SceneObject piece)
    {
        if (Run is { status.UsesIndividualMonsterDrops: true } run)
            GenericEventDropReservation.Reserve(piece, run.eventId, run.runId);
    }

    public bool TryTake(int times, long spawnSeq, string lootObjectKey)
    {
        if (Run is not { } run)
            return false;
        string key =
            lootObjectKey.Length > 0 ? "loot:" + lootObjectKey
            : spawnSeq >= 1 ? "spawn:" + spawnSeq.ToString(CultureInfo.InvariantCulture)
            : "";
        // In other events a single piece stands for several.
        int amount = run.status.UsesIndividualMonsterDrops ? 1 : Math.Max(1, times);
        amount = (int)Math.Min(amount, run.RoomToday(Keeper.Runs));
        List<string> counted = SaveLoadDataManager.Instance.ActiveRun.countedDrops;
        // The game was killed later, and the run goes on from before.
        bool isRecorded = run.pickupKeys.Contains(key);
        if (counted.Contains(key) || !isRecorded && !run.TryRecordMonsterDrop(amount, key))
            return false;
        counted.Add(key);
        RunFinds.Note((ItemIDType)_item.itemID, amount);
        if (isRecorded)
            return false;
        Keeper.Save();
        return true;
    }
}
