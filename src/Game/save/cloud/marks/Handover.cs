/// <summary>
/// Says what two devices have from each other. For that, each save remembers its newest copy
/// (<see cref="NewestCopy"/>), and names the copies on which it is built. docs/copies.md shows both while a player goes
/// to and fro.
/// </summary>
public sealed class Handover
{
    /// <summary>Whether the other device's save was played on from the newest copy that was made here.</summary>
    readonly bool _wentOnFromHere;

    public Handover(GameSaveData here, GameSaveData there)
    {
        Here = new(here);
        There = new(there);
        _wentOnFromHere = There.Mark.from == Here.Mark.Name || There.Mark.Knows(Here.Mark.device, Here.Mark.number);
        Shared = [.. Here.FindKnownTo(There), .. There.FindKnownTo(Here)];
    }

    /// <summary>This device, and the other one below, as they were before their saves were merged.</summary>
    public SavedDevice Here { get; }
    public SavedDevice There { get; }

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind => _wentOnFromHere && Here.Newest.Place == Here.Place;

    /// <summary>Whether the same run came further there. Neither its floors nor its seconds ever go back.</summary>
    public bool IsFurtherThere =>
        Here.Place is PlaceInRun { Run.Length: > 0 } here
        && There.Place is PlaceInRun there
        && there.Run == here.Run
        && (there.Floor, there.Seconds).CompareTo((here.Floor, here.Seconds)) > 0;

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. It must not replace the camp here, in
    /// which Hazel may have sold him something since. A normal run counts as ended even if the player has come further
    /// there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public bool HasEndedHere =>
        _wentOnFromHere
        && Here.Place is PlaceBetweenRuns
        && There.Place is PlaceInRun there
        && (Here.Newest.Place == there || There.IsNormal && WhenCopied(there) is not null);

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere =>
        _wentOnFromHere
        && There.Place is PlaceBetweenRuns
        && Here.Place is PlaceInRun here
        && Here.IsNormal
        && WhenCopied(here)?.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>
    /// What lay ready in copies of either device from which the other one has gone on. So both have had it.
    /// </summary>
    public IReadOnlyList<CopiedThings> Shared { get; }

    /// <summary>Where that run stood in the newest copy from here; null if he wasn't in it then.</summary>
    PlaceInRun? WhenCopied(PlaceInRun run) =>
        Here.Newest.Place is PlaceInRun copied && copied.Run == run.Run ? copied : null;
}
