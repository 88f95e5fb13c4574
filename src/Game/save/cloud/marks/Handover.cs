/// <summary>
/// Says what two devices have from each other. For that, the save here remembers its newest copy
/// (<see cref="NewestCopy"/>), and the other device's save names the copies on which it is built. docs/copies.md shows
/// both while a player goes to and fro. All is read at once, since the merge then changes the other save.
/// </summary>
public sealed class Handover
{
    readonly SaveCopyMark _mark,
        _markThere;
    readonly NewestCopy _newest,
        _newestThere;
    readonly BoughtGoods _boughtThere;
    readonly int _runs,
        _runsThere;

    /// <summary>Whether the other device's save was played on from the newest copy that was made here.</summary>
    readonly bool _wentOnFromHere;

    /// <summary>Where he stands in each of the two saves.</summary>
    readonly CopiedPlace _here,
        _there;
    readonly GameModeType _modeHere,
        _modeThere;

    /// <summary>What was ready in those copies of either device from which the other one has gone on.</summary>
    readonly List<BoughtGoods> _shared = [];

    public Handover(GameSaveData here, GameSaveData there)
    {
        _mark = here.local.serverCopy.Copy();
        _markThere = there.local.serverCopy.Copy();
        _newest = NewestCopy.Of(here.local);
        _newestThere = NewestCopy.Of(there.local);
        _boughtThere = BoughtGoods.Of(there);
        _runs = here.local.normalRunCount;
        _runsThere = there.local.normalRunCount;
        _wentOnFromHere = _markThere.from == _mark.Name || _markThere.Knows(_mark.device, _mark.number);
        _here = CopiedPlace.Of(here.activeRun);
        _there = CopiedPlace.Of(there.activeRun);
        _modeHere = here.activeRun.progress.gameMode;
        _modeThere = there.activeRun.progress.gameMode;
        AddShared(_newest, _markThere);
        AddShared(_newestThere, _mark);
        Camp = new(Describe(here, BoughtGoods.Of(here)), Describe(there, _boughtThere));
    }

    /// <summary>Whether the other device has gone on from exactly the run or camp that lies here.</summary>
    public bool IsLeftBehind => _wentOnFromHere && _newest.Place == _here;

    /// <summary>Whether the same run came further there. Neither its floors nor its seconds ever go back.</summary>
    public bool IsFurtherThere =>
        _here is PlaceInRun { Run.Length: > 0 } here
        && _there is PlaceInRun there
        && there.Run == here.Run
        && (there.Floor, there.Seconds).CompareTo((here.Floor, here.Seconds)) > 0;

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. It must not replace the camp here, in
    /// which Hazel may have sold him something since. A normal run counts as ended even if the player has come further
    /// there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public bool HasEndedHere =>
        _wentOnFromHere
        && _here is PlaceInCamp
        && _there is PlaceInRun there
        && (_newest.Place == there || _modeThere == GameModeType.Normal && WhenCopied(there) is not null);

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other device, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public bool HasEndedThere =>
        _wentOnFromHere
        && _there is PlaceInCamp
        && _here is PlaceInRun here
        && _modeHere == GameModeType.Normal
        && WhenCopied(here)?.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>What decides which preparations for the next run count.</summary>
    public CampFacts Camp { get; }

    /// <summary>Tells the save that holds both what either knows of the copies.</summary>
    /// <param name="fromRun">See <see cref="SaveCopyMark.fromRun"/>.</param>
    public void JoinMarks(GameSaveData both, string fromRun)
    {
        // Whoever knows a copy has counted at least its runs. So what he buys after the next one never looks like the
        // goods in that copy.
        both.local.normalRunCount = Math.Max(_runs, _runsThere);
        // If the other device has counted fewer, its goods lie here under the higher number.
        BoughtGoods there = _boughtThere with { Runs = _boughtThere.Runs + both.local.normalRunCount - _runsThere };
        // If the merge has added goods that were bought here, no copy has them yet.
        NewestCopy newest = BoughtGoods.Of(both).AreAllIn(there)
            ? new(_newest.Place, there, _newestThere.Holders is { Count: > 0 } known ? known : [_markThere.Name])
            : new(_newest.Place);
        // Whoever has made one of these copies must find its name, or what was bought there and is used up by now would
        // come back. So those count, too, that either save has only passed on.
        string[] names = [.. _markThere.earlier, _markThere.from, .. _mark.earlier, _mark.from];
        both.local.serverCopy = new()
        {
            device = _mark.device,
            number = _mark.number,
            earlier = [.. names.Where(static name => name.Length > 0).Distinct()],
            seen = _mark.seen,
            from = _markThere.Name,
            fromRun = fromRun,
            run = newest.ToString(),
        };
    }

    void AddShared(NewestCopy copy, SaveCopyMark other)
    {
        if (copy.Bought is { } bought && copy.Holders.Any(other.IsPlayedOnFrom))
            _shared.Add(bought);
    }

    CampSide Describe(GameSaveData save, BoughtGoods bought)
    {
        bool areInUse = ReadyGoods.AreInUse(save.activeRun);
        return new(
            areInUse || bought.IsUsedUp ? Goods.None
                : _shared.Exists(bought.AreGoodsIn) ? Goods.Shared
                : Goods.New,
            areInUse || bought.Stones == 0 ? Goods.None
                : _shared.Exists(bought.AreStonesIn) ? Goods.Shared
                : Goods.New,
            [.. bought.Blessings.Except(_shared.SelectMany(static one => one.Blessings))]
        );
    }

    /// <summary>Where that run stood in the newest copy from here; null if he wasn't in it then.</summary>
    PlaceInRun? WhenCopied(PlaceInRun run) =>
        _newest.Place is PlaceInRun copied && copied.Run == run.Run ? copied : null;
}
