/// <summary>
/// Says whether another device has gone on from what lies here. For that, the save here remembers its newest copy
/// (<see cref="NewestCopy"/>), and the other device's save names the copies on which it is built. docs/copies.md shows
/// both while a player goes to and fro.
/// </summary>
public sealed class Handover(GameSaveData here, GameSaveData there)
{
    readonly NewestCopy _newest = NewestCopy.Of(here.local);
    readonly BoughtGoods _bought = BoughtGoods.Of(here);

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind => WasTaken && _newest.Place == CopiedPlace.Of(here.activeRun);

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
        && WasTaken
        && (Left(there.activeRun) is not null || _newest.Place == CopiedPlace.Of(there.activeRun));

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere =>
        here.activeRun.runInProgress
        && !there.activeRun.runInProgress
        && WasTaken
        && Left(here.activeRun) is { } left
        && left.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>
    /// Whether Hazel's goods in the other save are replaced by those that lie here. Goods that the other device has had
    /// may be used up there, so they don't come back. If none lie here, they were used up here, and those there must
    /// go, too. But what was bought there since then stays.
    /// </summary>
    public bool BringsGoods =>
        _bought.IsUsedUp
            ? Known is not { IsUsedUp: true } && !HasRunSince(BoughtGoods.Of(there))
            : _bought.Goods != Known?.Goods || HasRunSince(_bought);

    /// <summary>Whether blessings were paid for here that the other device hasn't had.</summary>
    public bool BringsBlessings =>
        Known is not { } known || HasRunSince(_bought) || _bought.Blessings.Except(known.Blessings).Any();

    /// <summary>What was bought here, as the other device knows it; null if it has no copy of that.</summary>
    BoughtGoods? Known => _newest.Holders.Any(there.local.serverCopy.IsBuiltOn) ? _newest.Bought : null;

    /// <summary>Whether the other save is built on the newest copy from here.</summary>
    bool WasTaken
    {
        get
        {
            SaveCopyMark mine = here.local.serverCopy,
                other = there.local.serverCopy;
            return other.from == mine.Name || other.IsBuiltOn(mine.device, mine.number);
        }
    }

    /// <summary>
    /// What this save knows of its copies once the other one is merged into it. The other one holds both by then.
    /// </summary>
    /// <param name="bought">What the other save had before.</param>
    internal SaveCopyMark JoinMarks(BoughtGoods bought)
    {
        SaveCopyMark mine = here.local.serverCopy,
            other = there.local.serverCopy;
        // If the merge has added goods that were bought here, no copy has them yet.
        NewestCopy newest = BoughtGoods.Of(there).AreAllIn(bought)
            ? new(_newest.Place, bought, other.Name)
            : new(_newest.Place);
        return new()
        {
            device = mine.device,
            number = mine.number,
            // The copy may only have passed on a third one, of which this save must know, too.
            earlier = other.from.Length > 0 ? [.. mine.earlier, other.from] : [.. mine.earlier],
            seen = mine.seen,
            from = other.Name,
            fromRun = there.activeRun.runId,
            run = newest.ToString(),
        };
    }

    /// <summary>
    /// Whether a run has used up all goods of a save since the other device got those from here. If it never did, the
    /// last run here is one that it doesn't know.
    /// </summary>
    bool HasRunSince(BoughtGoods now) => now.Runs > (Known?.Runs ?? _bought.Runs - 1);

    static (int Floor, int Seconds) Progress(ActiveRunData run) =>
        (run.progress.currentFloorInStage, run.runtimePlaySeconds);

    /// <summary>Where that run stood in the newest copy from here; null if it isn't there, or no normal run.</summary>
    PlaceInRun? Left(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal && _newest.Place is PlaceInRun place && place.Run == run.runId
            ? place
            : null;
}
