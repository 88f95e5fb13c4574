/// <summary>
/// The stones of resonance that he has bought. They lie on the board of the camp, and bring that along with its curses.
/// </summary>
public sealed class BoughtStones : ReadyThing
{
    public override bool LiesReadyIn(ActiveRunData run) => Count(ReadyInventory.Of(run), run) > 0;

    public override string NameIn(ActiveRunData run) => $"s{Count(ReadyInventory.LastOf(run), run)}";

    /// <summary>If there are fewer now, a curse has destroyed some.</summary>
    public override bool WasIn(CopiedThings copy, GameSaveData save) =>
        copy.Runs == ReadyInventory.RunsBefore(save)
        && copy.Names.Any(name =>
            name.StartsWith('s')
            && Count(ReadyInventory.LastOf(save.activeRun), save.activeRun) <= NewestCopy.ReadNumber(name[1..])
        );

    public override void Take(ActiveRunData from, ActiveRunData to)
    {
        RunInventory ready = ReadyInventory.Of(to);
        // A normal run goes on with those on its board. The save of a camp holds them twice.
        if (ready == to.inventory)
        {
            BoardBeside(to).RemoveAll(CampBoard.IsStoneOfResonance);
            to.progress.campHubBingoPlacement?.resonanceBlessings.Clear();
        }
        if (CampMerge.IsCamp(from) && CampMerge.IsCamp(to))
        {
            SavedBoards.KeepCamp(from, to);
            // The curses of the replaced board would come back under the stones and destroy them.
            CampMerge.KeepCurses(from.progress, to.progress);
            HolyWater.Pour(ready, HolyWater.BoughtIn(ready), from.inventory.karmaShopSessionCursesRemovedCount);
            ready.karmaShopPendingResonanceStones = from.inventory.karmaShopPendingResonanceStones;
        }
        else
            // Nothing but a camp takes over the board of another one. So he lays them once more in the next one.
            ready.karmaShopPendingResonanceStones = Count(ReadyInventory.Of(from), from);
    }

    public override void Copy(ActiveRunData from, ActiveRunData to)
    {
        Copy(ReadyInventory.Of(from), ReadyInventory.Of(to));
        to.progress.campHubBingoPlacement = from.progress.campHubBingoPlacement;
    }

    public override void Copy(RunInventory from, RunInventory to) =>
        to.karmaShopPendingResonanceStones = from.karmaShopPendingResonanceStones;

    /// <summary>How many belong to this inventory of a run, also if they lie on the board already.</summary>
    public static int Count(RunInventory ready, ActiveRunData run) =>
        ready.karmaShopPendingResonanceStones
        + (ready == run.inventory ? BoardBeside(run).Count(CampBoard.IsStoneOfResonance) : 0);

    /// <summary>What lies on the board of this run or camp. During another mode, that of the camp waits.</summary>
    static List<BlessSaveData> BoardBeside(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal
            ? run.player.ownedBlessings
            : run.progress.campHubBingoPlacement?.resonanceBlessings ?? [];
}
