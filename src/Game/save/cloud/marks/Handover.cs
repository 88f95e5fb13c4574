/// <summary>
/// Says what two devices have from each other. For that, the save here remembers its newest copy
/// (<see cref="NewestCopy"/>), and the other device's save names the copies on which it is built. docs/copies.md shows
/// both while a player goes to and fro. All is found out at once, since the merge then changes the other save.
/// </summary>
public sealed class Handover
{
    readonly SaveCopyMark _mark,
        _markThere;
    readonly NewestCopy _newest;
    readonly BoughtGoods _boughtThere;

    /// <summary>What was ready in those copies of either device from which the other one has gone on.</summary>
    readonly List<BoughtGoods> _shared = [];

    public Handover(GameSaveData here, GameSaveData there)
    {
        _mark = here.local.serverCopy.Copy();
        _markThere = there.local.serverCopy.Copy();
        _newest = NewestCopy.Of(here.local);
        _boughtThere = BoughtGoods.Of(there);
        ActiveRunData run = here.activeRun,
            runThere = there.activeRun;
        bool wentOnFromHere = _markThere.from == _mark.Name || _markThere.IsBuiltOn(_mark.device, _mark.number);
        IsLeftBehind = wentOnFromHere && _newest.Place == CopiedPlace.Of(run);
        IsFurtherThere =
            run is { runInProgress: true, runId.Length: > 0 }
            && runThere.runInProgress
            && runThere.runId == run.runId
            && Progress(runThere).CompareTo(Progress(run)) > 0;
        HasEndedHere =
            wentOnFromHere
            && !run.runInProgress
            && runThere.runInProgress
            && (Left(runThere) is not null || _newest.Place == CopiedPlace.Of(runThere));
        HasEndedThere =
            wentOnFromHere
            && run.runInProgress
            && !runThere.runInProgress
            && Left(run) is { } left
            && left.TimesContinued < Continues.LimitOf(GameModeType.Normal);
        AddShared(_newest, _markThere);
        AddShared(NewestCopy.Of(there.local), _mark);
        Camp = new(Describe(here, BoughtGoods.Of(here)), Describe(there, _boughtThere));
    }

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind { get; }

    /// <summary>Whether the same run came further there. Neither its floors nor its seconds ever go back.</summary>
    public bool IsFurtherThere { get; }

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. It must not replace the camp here, in
    /// which Hazel may have sold him something since. A normal run counts as ended even if the player has come further
    /// there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public bool HasEndedHere { get; }

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere { get; }

    /// <summary>What decides which preparations for the next run count.</summary>
    public CampFacts Camp { get; }

    /// <summary>What the save that holds both knows of the copies.</summary>
    /// <param name="fromRun">See <see cref="SaveCopyMark.fromRun"/>.</param>
    public SaveCopyMark JoinMarks(GameSaveData both, string fromRun)
    {
        // If the merge has added goods that were bought here, no copy has them yet.
        NewestCopy newest = BoughtGoods.Of(both).AreAllIn(_boughtThere)
            ? new(_newest.Place, _boughtThere, _markThere.Name)
            : new(_newest.Place);
        // Whoever has made one of these copies must find its name, or what was bought there and is used up by now would
        // come back. So those count, too, that either save has only passed on.
        string[] known = [.. _markThere.earlier, _markThere.from, .. _mark.earlier, _mark.from];
        return new()
        {
            device = _mark.device,
            number = _mark.number,
            earlier = [.. known.Where(static name => name.Length > 0).Distinct()],
            seen = _mark.seen,
            from = _markThere.Name,
            fromRun = fromRun,
            run = newest.ToString(),
        };
    }

    static (int Floor, int Seconds) Progress(ActiveRunData run) =>
        (run.progress.currentFloorInStage, run.runtimePlaySeconds);

    void AddShared(NewestCopy copy, SaveCopyMark other)
    {
        if (copy.Bought is { } bought && copy.Holders.Any(other.IsBuiltOn))
            _shared.Add(bought);
    }

    CampSide Describe(GameSaveData save, BoughtGoods bought)
    {
        // After another run he may have bought the same once more.
        List<BoughtGoods> known = _shared.FindAll(one => one.Runs == bought.Runs);
        return new(
            ReadyGoods.AreInUse(save.activeRun) || bought.IsUsedUp ? Goods.None
                : known.Exists(one => one.Goods == bought.Goods) ? Goods.Shared
                : Goods.New,
            HasNewBlessing: bought.Blessings.Except(known.SelectMany(static one => one.Blessings)).Any(),
            HasStone: save.activeRun.player.ownedBlessings.Exists(CampBoard.IsStoneOfResonance),
            HadRun: _shared.TrueForAll(one => one.Runs < bought.Runs)
        );
    }

    /// <summary>Where that run stood in the newest copy from here; null if it isn't there, or no normal run.</summary>
    PlaceInRun? Left(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal && _newest.Place is PlaceInRun place && place.Run == run.runId
            ? place
            : null;
}
