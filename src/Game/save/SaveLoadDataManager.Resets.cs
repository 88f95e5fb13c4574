/*
 * Starts things afresh on three scales. ResetRunProgress empties the saved run through
 * ClearVolatileRunData and then sets up the live one through InitRuntimeDefaults, in that order.
 * ClearProgressOnly stops after the first half, and ResetLocalToDefault replaces the whole save
 * and deletes its file. The saved run and Runtime hold some of the same values, such as karma and
 * the stage loop, so both have to be changed together.
 */
using Engine;

/// <summary>A fresh start: for a run, or for all of it.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>With what the hero goes into a dungeon.</summary>
    public const int DefaultDungeonRunStartGold = 5;

    /// <summary>
    /// Each flag clears its own part, and a part whose flag is false keeps what it had. Currencies,
    /// karma and the stage loop are set in any case.
    /// </summary>
    public void InitRuntimeDefaults(int gold, int keys, int pickaxes, bool clearStacks, bool resetBless, bool resetBingo, bool resetVitals, float karmaPoints, float karmaGaugePoints)
    {
        (RunRuntime live, PlayerSave player) = (Runtime, ActiveRun.player);
        SetCurrencies(gold, keys, pickaxes);
        ReconcileAuthorityRuntimeFromServer(live);
        live.karmaLevelPoints = WholePoints(karmaPoints);
        // A negative gauge becomes 0, and so does NaN, since no comparison with it is true.
        live.karmaGaugePoints = karmaGaugePoints > 0 ? karmaGaugePoints : 0;
        if (clearStacks)
        {
            live.inventory.items.Clear();
            live.inventory.stones.Clear();
            BorderBlockadeService.NotifyRuntimeItemStacksCleared();
            // Builds new lists, so adding to or removing from the live ones leaves the lists in
            // Server alone. The entries themselves aren't cloned.
            live.inventory.equipment = [.. Server.equipment];
            live.inventory.ownedStones = [.. Server.stones];
        }
        if (resetVitals)
        {
            PlayerRuntime hero = live.player1;
            (hero.hp, hero.shield, hero.energy, hero.bingoClampedHp) = (0, 0, 0, 0);
            // Or the hero of the next run would lie dead from its first step.
            (hero.isDefeated, hero.isReviveUsed) = (false, false);
            live.consumableMaxHpBonusPercent = 0;
        }
        if (resetBless)
        {
            live.blessings.Clear();
            ClearAcquiredKarmaCards();
            player.ownedBlessings = [];
        }
        if (resetBingo)
        {
            (player.bingoBoard, player.cursedSlots) = (new string?[16], new bool[16]);
            (player.bingoBoard3x3, player.cursedSlots3x3) = (new string?[9], new bool[9]);
            // Reads the boards back from the saved player, so the empty arrays must be assigned
            // first.
            LoadBoards(live, player);
        }
        live.stageLoop = 0;
    }

    /// <param name="karmaShopHubZeroRunCurrency">Back in the karma shop nothing is carried over, not even the usual keys and pickaxes.</param>
    public void ResetRunProgress(bool saveNow, int startFloor, bool keepKarma, bool karmaShopHubZeroRunCurrency)
    {
        (float points, float gauge) = keepKarma ? (Runtime.karmaLevelPoints, Runtime.karmaGaugePoints) : (0, 0);
        // Has to come before InitRuntimeDefaults. It replaces the player record, and boards
        // written into the old one would be lost.
        ClearVolatileRunData(CurrentGameData, keepKarma, karmaShopHubZeroRunCurrency);
        // Set only now because the clearing above puts the floor to 0.
        Progress.currentFloorInStage = startFloor;
        (int keys, int pickaxes) = karmaShopHubZeroRunCurrency ? (0, 0) : (3, 10);
        // Karma survives the full reset only because its values are passed in again. Without
        // keepKarma both are 0.
        InitRuntimeDefaults(0, keys, pickaxes, true, true, true, true, points, gauge);
        if (saveNow) SaveNowIfAllowed();
    }

    /// <summary>Leaves the live run as it is.</summary>
    public void ClearProgressOnly()
    {
        (Progress.gameMode, Progress.currentStage, Progress.currentStageIndex) = (GameModeType.Normal, StageType.Prison, 0);
        // This reaches into the live run at two points: its karma and its stage loop become 0 as
        // well.
        ClearVolatileRunData(CurrentGameData, keepKarma: false, karmaShopHubZeroRunCurrency: false);
    }

    /// <summary>Deletes the file too.</summary>
    public void ResetLocalToDefault(bool validate, bool writeToDisk)
    {
        // A save still waiting would write the file again after its deletion.
        _isSavePending = false;
        File.Delete().Watch("deleting the save");
        CurrentGameData = CreateDefaultGameData();
        // The old run would come back with the next save.
        InvalidatePersistedActiveRunSnapshot();
        if (validate) ValidateAfterLoad(CurrentGameData);
        if (writeToDisk) SaveGame();
    }

    /// <summary>
    /// Leaves a new, validated save in memory and writes none, so the next file appears with the
    /// next save.
    /// </summary>
    public void ClearSaveData() => ResetLocalToDefault(validate: true, writeToDisk: false);

    /// <summary>
    /// Empties the run inside the given save, but karma and stage loop are also cleared in Runtime,
    /// whichever save is passed.
    /// </summary>
    void ClearVolatileRunData(GameSaveData data, bool keepKarma, bool karmaShopHubZeroRunCurrency)
    {
        ActiveRunData run = data.activeRun;
        ProgressSave progress = run.progress;
        ClearRunPlace(progress);
        progress.currentFloorInStage = 0;
        progress.campReturnedFromDungeonThisRun = false;
        ClearPendingCampBlessing(progress);

        ClearRunIdentity(run);
        InvalidatePersistedActiveRunSnapshot();
        if (!keepKarma)
        {
            (run.runtimeKarmaPoints, run.runtimeKarmaGaugePoints) = (0, 0);
            (Runtime.karmaLevelPoints, Runtime.karmaGaugePoints) = (0, 0);
        }
        (run.runtimeStageLoop, Runtime.stageLoop) = (0, 0);

        // The same record, since it also holds what was bought in the karma shop.
        (run.inventory.gold, run.inventory.items, run.inventory.stones) = (0, [], []);
        (run.inventory.keys, run.inventory.pickaxes) = karmaShopHubZeroRunCurrency ? (0, 0) : (2, 10);
        // Only the id and type of the hero are carried over; blessings and boards go with the old
        // record. References to that record are stale from here on.
        run.player = new() { playerId = run.player.playerId, playerType = run.player.playerType };
    }

    /// <summary>Where the run stood, and what was paid to get there.</summary>
    static void ClearRunPlace(ProgressSave progress)
    {
        (progress.currentStageData, progress.classicRun, progress.selectedNormalStageIndex) = (null, null, -1);
        // Empties the same list, so whoever holds it sees the rooms disappear.
        progress.rooms.Clear();
        (progress.inSecretRoom, progress.secretRoomType, progress.secretRoomVisitId) = (false, RoomType.Empty, 0);
        (progress.preparedSecretRoomType, progress.preparedSecretRoomEncounterId) = (RoomType.Empty, 0);
        (progress.selectedEventModeLevel, progress.currentEventAttemptId) = (0, "");
        (progress.pendingEventRefundMode, progress.pendingEventRefundAttemptId) = (GameModeType.Normal, "");
        (progress.pendingEventRefundKeyType, progress.pendingEventRefundKeyAmount) = ("", 0);
    }

    static void ClearPendingCampBlessing(ProgressSave progress)
    {
        (progress.pendingNormalRunCampBlessing, progress.pendingNormalRunCampBlessingBoardSize) = (null, 0);
        progress.pendingNormalRunCampBlessingQueue = [];
    }
}
