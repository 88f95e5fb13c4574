using Engine;

/// <summary>
/// The board of the camp, on which the next run begins. When the game is closed, stones of resonance keep their places on it,
/// and its curses come back unless they were lifted by right.
/// </summary>
public sealed class CampBoard(SaveLoadDataManager save)
{
    ProgressSave Progress => save.Progress;

    /// <summary>A blessing that was bought in the karma shop to stay on the board.</summary>
    public static bool IsKarmaPurchasedResonanceStoneOnBoard(BlessSaveData blessing) =>
        blessing.fromKarmaShopResonanceGrant || KarmaManager.IsResonanceStoneBlessId(blessing.itemId);

    public void CaptureCampHubBingoPlacementPersist()
    {
        PlayerSave player = save.Player1;
        Progress.campHubBingoPlacement = new()
        {
            bingoSize = player.bingoSize == 4 ? 4 : 3,
            bingoBoard = Fit(player.bingoBoard, 16),
            cursedSlots = Fit(player.cursedSlots, 16),
            bingoBoard3x3 = Fit(player.bingoBoard3x3, 9),
            cursedSlots3x3 = Fit(player.cursedSlots3x3, 9),
            resonanceBlessings = BlessSaveDataUtility.CloneList(player.ownedBlessings.FindAll(IsKarmaPurchasedResonanceStoneOnBoard)),
            campBlessSeed = Progress.campBlessSeed,
            campTempleBlessingConsumedThisCycle = Progress.campTempleBlessingConsumedThisCycle,
        };
    }

    public void OverlayCampHubTempleCycleFromPersist()
    {
        if (Progress.campHubBingoPlacement is not { } kept) return;
        if (kept.campBlessSeed != 0) Progress.campBlessSeed = kept.campBlessSeed;
        Progress.campTempleBlessingConsumedThisCycle = kept.campTempleBlessingConsumedThisCycle;
    }

    public void OverlayCampHubBingoPlacementPersist(PlayerSave target)
    {
        OverlayCampHubTempleCycleFromPersist();
        if (Progress.campHubBingoPlacement is not { } kept || !kept.resonanceBlessings.Exists(stone => !string.IsNullOrEmpty(stone.instanceId))) return;
        target.bingoSize = kept.bingoSize == 4 ? 4 : 3;
        (target.bingoBoard, target.cursedSlots) = (Fit(kept.bingoBoard, 16), Fit(kept.cursedSlots, 16));
        (target.bingoBoard3x3, target.cursedSlots3x3) = (Fit(kept.bingoBoard3x3, 9), Fit(kept.cursedSlots3x3, 9));
        target.ownedBlessings.RemoveAll(IsKarmaPurchasedResonanceStoneOnBoard);
        target.ownedBlessings.AddRange(BlessSaveDataUtility.CloneList(kept.resonanceBlessings));
    }

    // The curses with which this stay in the camp began.

    /// <summary>Once for each stay.</summary>
    public void CaptureCampRunStartSnapshotFromCurrentState(bool force)
    {
        if (save.CurrentStage != StageType.Camp || Progress.campBlessSeed == 0 || !force && Progress.campRunStartBlessSeed == Progress.campBlessSeed) return;
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        (Progress.campRunStartBlessSeed, Progress.campCurseRevealShownThisCycle) = (Progress.campBlessSeed, false);
        Progress.campRunStartBingoSize = run.bingoSize == 4 ? 4 : 3;
        (Progress.campRunStartCursedSlots4x4, Progress.campRunStartCursedSlots3x3) = (Fit(run.cursedSlots, 16), Fit(run.cursedSlots3x3, 9));
    }

    public void ApplyLegitCurseRemovalToCampRunStartSnapshot(int slotIndex)
    {
        if (Progress.campRunStartBlessSeed <= 0) return;
        // Fitted first: a file can hold any length.
        bool[] cursed = CursedAtStart;
        if (slotIndex < 0 || slotIndex >= cursed.Length) return;
        cursed[slotIndex] = false;
        CursedAtStart = cursed;
    }

    public void MarkCampCurseRevealShown()
    {
        if (Progress.campCurseRevealShownThisCycle) return;
        Progress.campCurseRevealShownThisCycle = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    // The game was closed in the camp.

    /// <summary>Only stones of resonance stay. The temple has its blessing again, and the curses are those of the start.</summary>
    public void ApplyCampHubColdBootResetTempleAndBingoForSave()
    {
        if (save.ActiveRun.runInProgress) return;
        PlayerSave player = save.Player1;
        List<BlessSaveData> kept = player.ownedBlessings.FindAll(blessing => !string.IsNullOrEmpty(blessing.instanceId) && IsKarmaPurchasedResonanceStoneOnBoard(blessing));
        player.ownedBlessings = [.. kept.DistinctBy(blessing => blessing.instanceId)];
        (player.bingoBoard, player.bingoBoard3x3) = (Fit(player.bingoBoard, 16), Fit(player.bingoBoard3x3, 9));
        (player.cursedSlots, player.cursedSlots3x3) = (Fit(player.cursedSlots, 16), Fit(player.cursedSlots3x3, 9));
        List<int> large = Clear(player.bingoBoard, kept), small = Clear(player.bingoBoard3x3, kept);

        bool wasCursed = CursedAtStart.Contains(true), isCursed = player.cursedSlots.Contains(true) || player.cursedSlots3x3.Contains(true);
        bool areAllLifted = Progress.campRunStartBlessSeed > 0 && KarmaManager.HasSessionCurseRemovalCommitted && !wasCursed && !isCursed;
        if (!areAllLifted && wasCursed && Progress.campRunStartBlessSeed > 0)
        {
            if (Progress.campRunStartBingoSize == 4) player.cursedSlots = CursedAtStart;
            else player.cursedSlots3x3 = CursedAtStart;
        }
        // Nobody knows with which curses it began, but there are some: blessings that are gone must not have lifted theirs.
        else if (!areAllLifted && (wasCursed || isCursed))
        {
            foreach (int slot in large) player.cursedSlots[slot] = true;
            foreach (int slot in small) player.cursedSlots3x3[slot] = true;
        }

        if (Progress.campRunStartBlessSeed >= 1) Progress.campBlessSeed = Progress.campRunStartBlessSeed;
        Progress.campTempleBlessingConsumedThisCycle = false;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>A copy that fits its board.</summary>
    bool[] CursedAtStart
    {
        get => Progress.campRunStartBingoSize == 4 ? Fit(Progress.campRunStartCursedSlots4x4, 16) : Fit(Progress.campRunStartCursedSlots3x3, 9);
        set
        {
            if (value.Length == 16) Progress.campRunStartCursedSlots4x4 = value;
            else Progress.campRunStartCursedSlots3x3 = value;
        }
    }

    /// <summary>Which slots held something else.</summary>
    static List<int> Clear(string?[] board, List<BlessSaveData> kept)
    {
        List<int> cleared = [.. Enumerable.Range(0, board.Length).Where(slot => !string.IsNullOrEmpty(board[slot]) && !kept.Exists(blessing => blessing.instanceId == board[slot]))];
        foreach (int slot in cleared) board[slot] = null;
        return cleared;
    }

    static T[] Fit<T>(T[]? saved, int slots) => SaveLoadDataManager.Board(saved, slots);
}
