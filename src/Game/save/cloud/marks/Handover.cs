/// <summary>
/// Says what two devices have from each other. For that, the save here remembers its newest copy
/// (<see cref="NewestCopy"/>), and the other device's save names the copies on which it is built. docs/copies.md shows
/// both while a player goes to and fro.
/// </summary>
public sealed class Handover(GameSaveData here, GameSaveData there)
{
    readonly NewestCopy _newest = NewestCopy.Of(here.local);

    /// <summary>Read at once, since the merge changes the other save step by step.</summary>
    readonly BoughtGoods _bought = BoughtGoods.Of(here),
        _boughtThere = BoughtGoods.Of(there);

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind => WentOnFromHere && _newest.Place == CopiedPlace.Of(here.activeRun);

    /// <summary>Whether the same run came further there. Neither its floors nor its seconds ever go back.</summary>
    public bool IsFurtherThere =>
        here.activeRun is { runInProgress: true, runId: { Length: > 0 } run }
        && there.activeRun.runInProgress
        && there.activeRun.runId == run
        && Progress(there.activeRun).CompareTo(Progress(here.activeRun)) > 0;

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. It must not replace the camp here, in
    /// which Hazel may have sold him something since. A normal run counts as ended even if the player has come further
    /// there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public bool HasEndedHere =>
        !here.activeRun.runInProgress
        && there.activeRun.runInProgress
        && WentOnFromHere
        && (Left(there.activeRun) is not null || _newest.Place == CopiedPlace.Of(there.activeRun));

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere =>
        here.activeRun.runInProgress
        && !there.activeRun.runInProgress
        && WentOnFromHere
        && Left(here.activeRun) is { } left
        && left.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>Ask for it before the camps are merged.</summary>
    public CampFacts Camp
    {
        get
        {
            // What was bought here, as the other device knows it.
            BoughtGoods? known = _newest.Holders.Any(there.local.serverCopy.IsBuiltOn) ? _newest.Bought : null;
            return new(
                HasGoods: !_bought.IsUsedUp,
                AreGoodsKnown: _bought.Goods == known?.Goods,
                HasNewBlessing: _bought.Blessings.Except(known?.Blessings ?? []).Any(),
                HasStone: HasStone(here),
                HasStoneThere: HasStone(there),
                // If it has no copy of the goods, it doesn't know of the last run here either. With as many runs as
                // here, it then has had one of its own.
                HadRun: known is null || _bought.Runs > known.Runs,
                HadRunThere: known is null ? _boughtThere.Runs >= _bought.Runs : _boughtThere.Runs > known.Runs
            );
        }
    }

    /// <summary>Whether the other save is built on the newest copy from here.</summary>
    bool WentOnFromHere
    {
        get
        {
            SaveCopyMark mine = here.local.serverCopy,
                other = there.local.serverCopy;
            return other.from == mine.Name || other.IsBuiltOn(mine.device, mine.number);
        }
    }

    /// <summary>What the merged save knows of the copies of this device.</summary>
    public SaveCopyMark JoinMarks(GameSaveData merged)
    {
        SaveCopyMark mine = here.local.serverCopy,
            other = there.local.serverCopy;
        // If the merge has added goods that were bought here, no copy has them yet.
        NewestCopy newest = BoughtGoods.Of(merged).AreAllIn(_boughtThere)
            ? new(_newest.Place, _boughtThere, other.Name)
            : new(_newest.Place);
        return new()
        {
            device = mine.device,
            number = mine.number,
            // The copy may only have passed on a third one, of which this save must know, too.
            earlier = other.from.Length > 0 ? [.. mine.earlier, other.from] : [.. mine.earlier],
            seen = mine.seen,
            from = other.Name,
            fromRun = merged.activeRun.runId,
            run = newest.ToString(),
        };
    }

    static (int Floor, int Seconds) Progress(ActiveRunData run) =>
        (run.progress.currentFloorInStage, run.runtimePlaySeconds);

    static bool HasStone(GameSaveData save) =>
        save.activeRun.player.ownedBlessings.Exists(CampBoard.IsStoneOfResonance);

    /// <summary>Where that run stood in the newest copy from here; null if it isn't there, or no normal run.</summary>
    PlaceInRun? Left(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal && _newest.Place is PlaceInRun place && place.Run == run.runId
            ? place
            : null;
}
