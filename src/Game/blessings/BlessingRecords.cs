/// <summary>Copies blessings and boards between the hero, the live run and the save.</summary>
public sealed class BlessingRecords(SaveLoadDataManager save)
{
    /// <summary>
    /// Saves only when the whole change is done. So a game that is killed in between restarts with all of the change or
    /// with none.
    /// </summary>
    public void ChangeAsOne(Action change)
    {
        using (save.HoldBack())
            change();
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>
    /// Puts the hero's blessings into the save. A hero who was only just created doesn't have them yet; then those of
    /// the run are saved.
    /// </summary>
    public void KeepOf(Player? hero)
    {
        if (hero?.currentPlayerBlesses is { } blessings && BingoManager.Instance.targetPlayerBlesses == blessings)
            save.Runtime.blessings = [.. blessings.MyArtifacts.Values.Select(BlessSaveDataUtility.FromInstance)];
        save.Player1.ownedBlessings = BlessSaveDataUtility.CloneList(save.Runtime.blessings);
    }

    /// <summary>Restores blessings and board of the run from the save.</summary>
    public void Load()
    {
        save.Runtime.blessings = BlessSaveDataUtility.CloneList(save.Player1.ownedBlessings);
        LoadBoard(save.CurrentGameData);
    }

    /// <summary>
    /// Restores the board of the run from a save, such as a snapshot that was taken before the run was reset.
    /// </summary>
    public void LoadBoard(GameSaveData? snapshot)
    {
        if (snapshot?.activeRun.player is not { } player)
            return;
        SavedBoards.Load(save.Runtime, player);
        save.Runtime.bingoSize = BoardSize.Of(player.bingoSize);
    }

    /// <summary>
    /// Notes in the room of this floor that the blessing broke a curse, so that an altar there doesn't offer it again.
    /// </summary>
    public void KeepCurseCleanse(int blessItemId, int slotIndex)
    {
        if (!save.ShouldPersistRunSnapshot() || save.TryGetCurrentFloorRoomSave() is not { } room)
            return;
        room.curseCleanseBlessItemIds.Add(blessItemId);
        room.curseCleanseSlotIndices.Add(slotIndex);
        room.curseCleanseBoardDims.Add(BoardSize.Of(save.Runtime.bingoSize));
    }
}
