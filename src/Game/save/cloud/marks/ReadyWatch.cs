/// <summary>
/// Notices when the player buys or uses up something in the camp. He may leave the camp open and go to another device.
/// Without a new copy, what he has bought would be missing there, and what is used up would lie ready again.
/// </summary>
sealed class ReadyWatch
{
    /// <summary>What was in the last save; null before the first one, and if that was in a run.</summary>
    (float Karma, CopiedThings Ready, int StonesOnBoard)? _last;

    /// <summary>
    /// Call it with each save, since it compares that with the one before. The first one in a camp is compared with
    /// what the server has: the last copy may have got lost when the game was closed.
    /// </summary>
    public bool HasChanged(GameSaveData save, CopyMarks marks)
    {
        var before = _last;
        ActiveRunData run = save.activeRun;
        _last = run.runInProgress
            ? null
            : (
                run.runtimeKarmaPoints,
                CopiedThings.Of(save),
                run.player.ownedBlessings.Count(CampBoard.IsStoneOfResonance)
            );
        return _last is not null && (before is null ? !marks.AreThingsSent(save) : before != _last);
    }
}
