/// <summary>
/// Says where goods and stones for the next run lie in a save. In the camp that is his inventory, and also while he
/// plays another mode, since that uses up nothing. But until he is home from a normal run, the inventory holds what
/// this run uses up. What comes from another device meanwhile waits beside it.
/// </summary>
public static class ReadyInventory
{
    public static RunInventory Of(ActiveRunData run) => IsAway(run) ? run.boughtForLater : run.inventory;

    /// <summary>
    /// The things that he has bought last: until a run is over, the save still says which ones it has had.
    /// </summary>
    public static RunInventory LastOf(ActiveRunData run) => AreInUse(run) ? run.inventory : Of(run);

    /// <summary>How many normal runs were over when he has bought those.</summary>
    public static int RunsBefore(GameSaveData save) => save.local.normalRunCount - (AreInUse(save.activeRun) ? 1 : 0);

    /// <summary>Copies all that lies ready in an inventory, since one run may have several of those.</summary>
    public static void Copy(RunInventory from, RunInventory to)
    {
        HazelsGoods.Copy(from, to);
        to.karmaShopPendingResonanceStones = from.karmaShopPendingResonanceStones;
    }

    public static bool IsEmpty(RunInventory ready) => Fingerprint.Of(ready) == Fingerprint.Of(new RunInventory());

    /// <summary>Whether he isn't home yet from a normal run.</summary>
    public static bool IsAway(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal && !CampMerge.IsCamp(run);

    /// <summary>
    /// Whether nothing is known but what a run uses up now. That says nothing of the things for the next one.
    /// </summary>
    static bool AreInUse(ActiveRunData run) => IsAway(run) && IsEmpty(run.boughtForLater);
}
