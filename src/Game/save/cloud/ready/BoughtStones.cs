/// <summary>
/// The stones of resonance that he has bought. They lie on the board of the camp, and bring that along with its curses.
/// </summary>
public sealed class BoughtStones : ReadyThing
{
    public override bool LiesReadyIn(ActiveRunData run) => Count(ReadyInventory.Of(run), run) > 0;

    /// <summary>If there are fewer now, a curse has destroyed some.</summary>
    public override bool WasIn(CopiedThings copy, GameSaveData save) =>
        copy.Runs == ReadyInventory.RunsBefore(save) && CountLast(save.activeRun) <= copy.Stones;

    public override void TakeFromElsewhere(ActiveRunData from, ActiveRunData to)
    {
        // A normal run goes on with those on its board.
        if (!ReadyInventory.IsAway(to))
            ClearBoard(to);
        if (CampMerge.IsCamp(from) && CampMerge.IsCamp(to))
            TakeBoard(from, to);
        else
            // Nothing but a camp takes over the board of another one. So he lays them once more in the next one.
            ReadyInventory.Of(to).karmaShopPendingResonanceStones = Count(ReadyInventory.Of(from), from);
    }

    public override void CopyWithinGame(ActiveRunData from, ActiveRunData to)
    {
        ReadyInventory.Of(to).karmaShopPendingResonanceStones = ReadyInventory.Of(from).karmaShopPendingResonanceStones;
        to.progress.campHubBingoPlacement = from.progress.campHubBingoPlacement;
    }

    /// <summary>How many he has bought last, for the next run or for the one that uses them up.</summary>
    public static int CountLast(ActiveRunData run) => Count(ReadyInventory.LastOf(run), run);

    /// <summary>How many belong to this inventory of a run, also if they lie on the board already.</summary>
    public static int Count(RunInventory ready, ActiveRunData run) =>
        ready.karmaShopPendingResonanceStones
        + (ready == run.inventory ? BoardBeside(run).Count(CampBoard.IsStoneOfResonance) : 0);

    /// <summary>Takes the stones away that the other save's replace. That of a camp holds them twice.</summary>
    static void ClearBoard(ActiveRunData run)
    {
        BoardBeside(run).RemoveAll(CampBoard.IsStoneOfResonance);
        run.progress.campHubBingoPlacement?.resonanceBlessings.Clear();
    }

    static void TakeBoard(ActiveRunData from, ActiveRunData to)
    {
        SavedBoards.KeepCamp(from, to);
        // The curses of the replaced board would come back under the stones and destroy them.
        CampMerge.KeepCurses(from.progress, to.progress);
        RunInventory ready = to.inventory;
        HolyWater.Pour(ready, HolyWater.BoughtIn(ready), from.inventory.karmaShopSessionCursesRemovedCount);
        ready.karmaShopPendingResonanceStones = from.inventory.karmaShopPendingResonanceStones;
    }

    /// <summary>What lies on the board of this run or camp. During another mode, that of the camp waits.</summary>
    static List<BlessSaveData> BoardBeside(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal
            ? run.player.ownedBlessings
            : run.progress.campHubBingoPlacement?.resonanceBlessings ?? [];
}
