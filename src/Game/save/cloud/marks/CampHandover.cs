/// <summary>
/// Says what is brought along from the camp here into the save of another device. There it replaces what lies ready for
/// the next run, unless the other device has had it already: then it may be used up.
/// </summary>
/// <remarks>
/// The merge changes the other save step by step. So all that is asked of it is read before, and only
/// <see cref="JoinMarks"/> gets the result.
/// </remarks>
sealed class CampHandover(GameSaveData here, GameSaveData there)
{
    readonly SaveCopyMark _mark = here.local.serverCopy,
        _markThere = there.local.serverCopy;
    readonly NewestCopy _newest = NewestCopy.Of(here.local);
    readonly BoughtGoods _bought = BoughtGoods.Of(here),
        _boughtThere = BoughtGoods.Of(there);
    readonly bool _hasStone = HasStone(here),
        _hasStoneThere = HasStone(there);

    /// <summary>
    /// Whether Hazel's goods in the other save are replaced by those that lie here. Goods that the other device has had
    /// may be used up there, so they don't come back. If none lie here, they were used up here, and those there must
    /// go, too. But what was bought there since then stays.
    /// </summary>
    public bool BringsGoods =>
        _bought.IsUsedUp
            ? Known is not { IsUsedUp: true } && !HasRunThere
            : _bought.Goods != Known?.Goods || HasRunHere;

    /// <summary>
    /// Whether the board in the other save is replaced by the one that lies here. A run uses up the stones of resonance
    /// on its board, so the one of the device with a newer run counts. If both have a newer run, or neither has, the
    /// board with a stone does.
    /// </summary>
    public bool BringsBoard => HasRunHere == HasRunThere ? _hasStone || !_hasStoneThere : HasRunHere;

    /// <summary>Whether blessings were paid for here that the other device hasn't had.</summary>
    public bool BringsBlessings =>
        Known is not { } known || HasRunHere || _bought.Blessings.Except(known.Blessings).Any();

    /// <summary>What the merged save knows of the copies of this device.</summary>
    public SaveCopyMark JoinMarks(GameSaveData merged)
    {
        // If the merge has added goods that were bought here, no copy has them yet.
        NewestCopy newest = BoughtGoods.Of(merged).AreAllIn(_boughtThere)
            ? new(_newest.Place, _boughtThere, _markThere.Name)
            : new(_newest.Place);
        return new()
        {
            device = _mark.device,
            number = _mark.number,
            // The copy may only have passed on a third one, of which this save must know, too.
            earlier = _markThere.from.Length > 0 ? [.. _mark.earlier, _markThere.from] : [.. _mark.earlier],
            seen = _mark.seen,
            from = _markThere.Name,
            fromRun = merged.activeRun.runId,
            run = newest.ToString(),
        };
    }

    /// <summary>What was bought here, as the other device knows it; null if it has no copy of that.</summary>
    BoughtGoods? Known => _newest.Holders.Any(_markThere.IsBuiltOn) ? _newest.Bought : null;

    /// <summary>
    /// Whether a run here has used up all goods since the other device got them. If it never did, the last run here is
    /// one that it doesn't know.
    /// </summary>
    bool HasRunHere => _bought.Runs > RunsKnown;

    /// <summary>Whether a run there has used up all goods since the other device got them from here.</summary>
    bool HasRunThere => _boughtThere.Runs > RunsKnown;

    int RunsKnown => Known?.Runs ?? _bought.Runs - 1;

    static bool HasStone(GameSaveData save) =>
        save.activeRun.player.ownedBlessings.Exists(CampBoard.IsStoneOfResonance);
}
