/// <summary>The blessings of the hero on their way into the save.</summary>
public sealed class SavedBlessings(SaveLoadDataManager save)
{
    /// <summary>Nothing is saved until all of it is done: a game that is killed comes back with the whole change or without it.</summary>
    public void ChangeAsOne(Action change)
    {
        bool wasSuppressed = save.IsAutoCommitSuppressed;
        save.SetAutoCommitSuppressed(true);
        try { change(); }
        finally { save.SetAutoCommitSuppressed(wasSuppressed); }
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>The hero knows them best. One that has only just come hasn't got them yet, and the run's own list is the newest.</summary>
    public void TakeFrom(Player? hero)
    {
        if (hero?.currentPlayerBlesses is { } blessings && BingoManager.TryGetInstance(out BingoManager? board) && board.targetPlayerBlesses == blessings)
            save.Runtime.blessings = [.. blessings.MyArtifacts.Values.Select(BlessSaveDataUtility.FromInstance)];
        save.Player1.ownedBlessings = BlessSaveDataUtility.CloneList(save.Runtime.blessings);
    }

    /// <summary>Remembered with the room of this floor. The next checkpoint writes it.</summary>
    public void RecordBlessingCurseCleanseForCurrentFloor(int blessItemId, int slotIndex)
    {
        if (blessItemId < 1 || slotIndex < 0 || !save.ShouldPersistRunSnapshot() || save.TryGetCurrentFloorRoomSave() is not { } room) return;
        room.curseCleanseBlessItemIds.Add(blessItemId);
        room.curseCleanseSlotIndices.Add(slotIndex);
        room.curseCleanseBoardDims.Add(save.Runtime.bingoSize == 4 ? 4 : 3);
    }
}
