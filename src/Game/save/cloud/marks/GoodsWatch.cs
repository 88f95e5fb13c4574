/// <summary>
/// Notices when the player buys or uses up something in the camp. He may leave the camp open and go to another device.
/// Without a new copy, what he has bought would be missing there, and what is used up would lie ready again.
/// </summary>
sealed class GoodsWatch
{
    /// <summary>What was in the last save; null if that was in a run.</summary>
    (float Karma, string Bought, int StonesOnBoard)? _last;

    /// <summary>Call it with each save, since it compares that with the one before.</summary>
    public bool HasChanged(GameSaveData save)
    {
        var before = _last;
        ActiveRunData run = save.activeRun;
        _last = run.runInProgress
            ? null
            : (
                run.runtimeKarmaPoints,
                $"{BoughtGoods.Of(save)}",
                run.player.ownedBlessings.Count(CampBoard.IsStoneOfResonance)
            );
        return before is not null && _last is not null && before != _last;
    }
}
