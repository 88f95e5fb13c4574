/// <summary>
/// Says what two devices have from each other. For that, each save remembers its newest copy
/// (<see cref="NewestCopy"/>), and names the copies on which it is built. docs/copies.md shows both while a player goes
/// to and fro.
/// </summary>
public sealed class Handover
{
    readonly Device _here,
        _there;

    /// <summary>Whether the other device's save was played on from the newest copy that was made here.</summary>
    readonly bool _wentOnFromHere;

    public Handover(GameSaveData here, GameSaveData there)
    {
        _here = new(here);
        _there = new(there);
        _wentOnFromHere =
            _there.Mark.from == _here.Mark.Name || _there.Mark.Knows(_here.Mark.device, _here.Mark.number);
        Shared = [.. _here.FindKnownTo(_there), .. _there.FindKnownTo(_here)];
    }

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind => _wentOnFromHere && _here.Newest.Place == _here.Place;

    /// <summary>Whether the same run came further there. Neither its floors nor its seconds ever go back.</summary>
    public bool IsFurtherThere =>
        _here.Place is PlaceInRun { Run.Length: > 0 } here
        && _there.Place is PlaceInRun there
        && there.Run == here.Run
        && (there.Floor, there.Seconds).CompareTo((here.Floor, here.Seconds)) > 0;

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. It must not replace the camp here, in
    /// which Hazel may have sold him something since. A normal run counts as ended even if the player has come further
    /// there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public bool HasEndedHere =>
        _wentOnFromHere
        && _here.Place is PlaceBetweenRuns
        && _there.Place is PlaceInRun there
        && (_here.Newest.Place == there || _there.IsNormal && WhenCopied(there) is not null);

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere =>
        _wentOnFromHere
        && _there.Place is PlaceBetweenRuns
        && _here.Place is PlaceInRun here
        && _here.IsNormal
        && WhenCopied(here)?.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>
    /// What lay ready in copies of either device from which the other one has gone on. So both have had it.
    /// </summary>
    public IReadOnlyList<CopiedThings> Shared { get; }

    /// <summary>
    /// Tells the save that holds both what either knows of the copies. The first table of marks in docs/copies.md shows
    /// that.
    /// </summary>
    public void JoinMarks(GameSaveData both)
    {
        NewestCopy newest = CountThings(both);
        // Whoever has made one of these copies must find its name, or what was bought there and is used up by now would
        // come back. So those count, too, that either save has only passed on. After many starts the first names are
        // forgotten, and those that only this save still has are mostly the oldest.
        both.local.serverCopy = new()
        {
            device = _here.Mark.device,
            number = _here.Mark.number,
            earlier = [.. _here.Sources.Union(_there.Sources)],
            seen = _here.Mark.seen,
            from = _there.Mark.Name,
            // A copy may also bring a run back that he has left here, and hasn't touched elsewhere.
            fromRun = CopiedPlace.Of(both.activeRun) == _here.Place ? _here.Mark.fromRun : both.activeRun.runId,
            thingsFrom = [.. _here.Mark.thingsFrom.Union(_there.Mark.thingsFrom)],
            run = newest.ToString(),
        };
    }

    /// <summary>
    /// Tells the save here that it has what lay ready in the other one, whose run goes on there, as the second table of
    /// marks shows. The other device would give that up if this save named its copy among those that went into it.
    /// </summary>
    public void JoinThings(GameSaveData here)
    {
        SaveCopyMark mark = here.local.serverCopy;
        mark.thingsFrom = [.. mark.thingsFrom.Union([.. _there.Mark.thingsFrom, .. _there.Sources, _there.Mark.Name])];
        if (CountThings(here) is { Things: not null } newest)
            mark.run = newest.ToString();
    }

    /// <summary>
    /// Counts the runs of both devices, and returns what this one then remembers of its newest copy: which copies have
    /// the things that now lie in both saves.
    /// </summary>
    NewestCopy CountThings(GameSaveData both)
    {
        // Whoever knows a copy has counted at least its runs. So what he buys after the next one never looks like what
        // lay ready in that copy.
        both.local.normalRunCount = Math.Max(_here.Runs, _there.Runs);
        // The things from there lie here under the new number. In the second table, n0 becomes n1.
        int added = both.local.normalRunCount - _there.Runs;
        CopiedThings things = _there.Things with { Runs = _there.Things.Runs + added };
        // If the merge has added something that was bought here, no copy has them yet.
        if (!things.HaveAllOf(both))
            return new(_here.Newest.Place);
        return new(
            _here.Newest.Place,
            things,
            _there.Newest.Holders is { Count: > 0 } holders ? holders : [_there.Mark.Name]
        );
    }

    /// <summary>Where that run stood in the newest copy from here; null if he wasn't in it then.</summary>
    PlaceInRun? WhenCopied(PlaceInRun run) =>
        _here.Newest.Place is PlaceInRun copied && copied.Run == run.Run ? copied : null;

    /// <summary>A device as its save tells of it. All is read at once, since the merge then changes one.</summary>
    sealed class Device(GameSaveData save)
    {
        public SaveCopyMark Mark { get; } = save.local.serverCopy.Copy();

        /// <summary>The copies that went into this save, except its own newest one.</summary>
        public IEnumerable<string> Sources => Mark.earlier.Append(Mark.from).Where(static name => name.Length > 0);

        public NewestCopy Newest { get; } = NewestCopy.Of(save.local);
        public CopiedThings Things { get; } = CopiedThings.Of(save);

        /// <summary>How many normal runs it has counted.</summary>
        public int Runs { get; } = save.local.normalRunCount;

        /// <summary>Where he stands.</summary>
        public CopiedPlace Place { get; } = CopiedPlace.Of(save.activeRun);
        public bool IsNormal { get; } = save.activeRun.progress.gameMode == GameModeType.Normal;

        /// <summary>What lay ready in the newest copy, if the other device has had one in which that was.</summary>
        public IEnumerable<CopiedThings> FindKnownTo(Device other) =>
            Newest.Things is { } things && Newest.Holders.Any(other.Mark.HasHadThingsOf) ? [things] : [];
    }
}
