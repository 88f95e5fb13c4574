/// <summary>Blessings and boards on their way between the hero, the live run and the save.</summary>
public sealed class BlessingRecords(SaveLoadDataManager save)
{
    /// <summary>Heroes don't hold their blessings themselves yet, so the live run's list is the newest there is.</summary>
    public void KeepOf(Player player) => save.Player1.ownedBlessings = BlessSaveDataUtility.CloneList(save.Runtime.blessings);

    /// <summary>Before a run is saved that can be continued.</summary>
    public void KeepBoard()
    {
        if (save.ShouldPersistRunSnapshot()) TakeBoard();
    }

    /// <summary>There is no live board yet whose slots could be taken over.</summary>
    public void TakeBoard() => SavedBoards.ChooseSize(save.Runtime);

    /// <summary>Keeps the board of a save that was taken before the run was reset.</summary>
    public void LoadBoard(GameSaveData? snapshot)
    {
        if (snapshot?.activeRun.player is not { } player) return;
        SavedBoards.Load(save.Runtime, player);
        save.Runtime.bingoSize = player.bingoSize == 4 ? 4 : 3;
    }

    /// <summary>Each blessing once, whether it lies on the board or not.</summary>
    public List<BlessSaveData> All(Player? hero)
    {
        List<BlessSaveData> all = [];
        foreach (BlessSaveData blessing in save.Runtime.blessings)
            if (!string.IsNullOrEmpty(blessing.instanceId)) all.Replace(known => known.instanceId == blessing.instanceId, blessing);
        return all;
    }
}
