/// <summary>
/// Says whether another device has gone on from what lies here. For that, the save here remembers its newest copy
/// (<see cref="NewestCopy"/>), and the other device's save names the copies on which it is built. docs/copies.md shows
/// both while a player goes to and fro.
/// </summary>
public sealed class Handover(GameSaveData here, GameSaveData there)
{
    readonly NewestCopy _newest = NewestCopy.Of(here.local);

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

    static (int Floor, int Seconds) Progress(ActiveRunData run) =>
        (run.progress.currentFloorInStage, run.runtimePlaySeconds);

    /// <summary>Where that run stood in the newest copy from here; null if it isn't there, or no normal run.</summary>
    PlaceInRun? Left(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal && _newest.Place is PlaceInRun place && place.Run == run.runId
            ? place
            : null;
}
