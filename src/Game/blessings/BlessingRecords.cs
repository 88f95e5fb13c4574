/// <summary>Blessings and boards on their way between the hero, the live run and the save.</summary>
public sealed class BlessingRecords(SaveLoadDataManager save)
{
    /// <summary>
    /// Nothing is saved until all of it is done: a game that is killed comes back with the whole change or without it.
    /// </summary>
    public void ChangeAsOne(Action change)
    {
        bool wasSuppressed = save.IsAutoCommitSuppressed;
        save.SetAutoCommitSuppressed(true);
        try
        {
            change();
        }
        finally
        {
            save.SetAutoCommitSuppressed(wasSuppressed);
        }
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>
    /// The hero knows them best. One that has only just come hasn't got them yet, and the run's own list is the newest.
    /// </summary>
    public void KeepOf(Player? hero)
    {
        if (hero?.currentPlayerBlesses is { } blessings && BingoManager.Instance.targetPlayerBlesses == blessings)
            save.Runtime.blessings = [.. blessings.MyArtifacts.Values.Select(BlessSaveDataUtility.FromInstance)];
        save.Player1.ownedBlessings = BlessSaveDataUtility.CloneList(save.Runtime.blessings);
    }

    /// <summary>The run gets what was last saved, whatever its hero has.</summary>
    public void Load()
    {
        save.Runtime.blessings = BlessSaveDataUtility.CloneList(save.Player1.ownedBlessings);
        LoadBoard(save.CurrentGameData);
    }

    /// <summary>Keeps the board of a save that was taken before the run was reset.</summary>
    public void LoadBoard(GameSaveData? snapshot)
    {
        if (snapshot?.activeRun.player is not { } player)
            return;
        SavedBoards.Load(save.Runtime, player);
        save.Runtime.bingoSize = BoardSize.Of(player.bingoSize);
    }

    /// <summary>Remembered with the room of this floor, which offers that blessing no more.</summary>
    public void KeepCurseCleanse(int blessItemId, int slotIndex)
    {
        if (!save.ShouldPersistRunSnapshot() || save.TryGetCurrentFloorRoomSave() is not { } room)
            return;
        room.curseCleanseBlessItemIds.Add(blessItemId);
        room.curseCleanseSlotIndices.Add(slotIndex);
        room.curseCleanseBoardDims.Add(BoardSize.Of(save.Runtime.bingoSize));
    }
}
