/// <summary>Blessings and boards on their way between the hero, the live run and the save.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>Heroes don't hold their blessings themselves yet, so the live run's list is the newest there is.</summary>
    public void SyncBlessingsFromPlayer(Player player) => Player1.ownedBlessings = BlessSaveDataUtility.CloneList(Runtime.blessings);

    public void SyncRuntimeBingoFromManager()
    {
        if (ShouldPersistRunSnapshot()) SyncHubBingoBoardIntoRuntime(Runtime);
    }

    /// <summary>The board that is filled is the one that is played on; with both empty, the one with more curses.</summary>
    public static void ReconcileRuntimeBingoSizeWithPopulatedArrays(RunRuntime runtime)
    {
        int filled = CountNonEmptyStringSlots(runtime.bingo).CompareTo(CountNonEmptyStringSlots(runtime.bingo3x3));
        bool isEmpty = filled == 0 && CountNonEmptyStringSlots(runtime.bingo) == 0;
        int larger = isEmpty ? CountTrueInBoolArray(runtime.cursedSlots).CompareTo(CountTrueInBoolArray(runtime.cursedSlots3x3)) : filled;
        if (larger != 0) runtime.bingoSize = larger > 0 ? 4 : 3;
        else if (runtime.bingoSize != 4) runtime.bingoSize = 3;
    }

    /// <summary>There is no live board yet whose slots could be taken over.</summary>
    static void SyncHubBingoBoardIntoRuntime(RunRuntime runtime) => ReconcileRuntimeBingoSizeWithPopulatedArrays(runtime);

    /// <summary>Each blessing once, whether it lies on the board or not.</summary>
    List<BlessSaveData> BuildBlessSnapshotFromPlayerAndBoard(Player? hero)
    {
        List<BlessSaveData> all = [];
        foreach (BlessSaveData blessing in Runtime.blessings)
            if (!string.IsNullOrEmpty(blessing.instanceId)) Replace(all, known => known.instanceId == blessing.instanceId, blessing);
        return all;
    }
}
