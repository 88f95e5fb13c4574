/// <summary>
/// One thing that was bought for the next run. Each kind has a class that says all of it: where it lies in a save,
/// whether a copy had it, and how it gets to another place or device. <see cref="ReadyThings"/> has the rules that are
/// the same for all.
/// </summary>
public abstract class ReadyThing
{
    /// <summary>All things that lie ready in one of these saves, and those of which there is always one.</summary>
    public static IEnumerable<ReadyThing> AllIn(params ActiveRunData[] runs) =>
        [new HazelsGoods(), new BoughtStones(), .. PaidBlessing.Among(runs)];

    /// <summary>Whether the next run gets any of it.</summary>
    public abstract bool LiesReadyIn(ActiveRunData run);

    /// <summary>Whether all of it that is in this save was in that copy already.</summary>
    public abstract bool WasIn(CopiedThings copy, GameSaveData save);

    /// <summary>
    /// Two devices: gives the save that goes on what the other one's has, in place of its own. That may be nothing.
    /// </summary>
    public abstract void TakeFromElsewhere(ActiveRunData from, ActiveRunData to);

    /// <summary>
    /// One device: makes it the same in another record of this game, which may have several of a run that waits or is
    /// played.
    /// </summary>
    public abstract void CopyWithinGame(ActiveRunData from, ActiveRunData to);
}
