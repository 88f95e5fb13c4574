/// <summary>What the camp has prepared for the next run, also while another mode is played in between.</summary>
public partial class SaveLoadDataManager
{
    public sealed class HubPreparationSnapshot
    {
        public PlayerSave player = new();
        public RunInventory inventory = new();
        public int campBlessSeed;
        public bool campTempleBlessingConsumedThisCycle;
    }

    /// <summary>
    /// All three must hold. A run in progress gives false even when its stage is the camp, and so
    /// does the camp of another mode.
    /// </summary>
    public bool ShouldPersistHubPreparation() => !ActiveRun.runInProgress && CurrentGameMode == GameModeType.Normal && CurrentStage == StageType.Camp;

    /// <summary>Leaves gold and stacks as they are.</summary>
    public void CommitHubPreparationIntoSave(bool includeBlessings)
    {
        (RunRuntime live, PlayerSave player) = (Runtime, Player1);
        CommitHero(live, player);
        Blessings.TakeFrom(GameManager.TryGetInstance(out GameManager? game) ? game.ActivePlayer : null);
        // Has to come after CommitHero, because the capture copies the boards and their size from
        // the player that CommitHero has just written. Before it, the previous boards would be
        // kept.
        if (ShouldPersistHubPreparation()) CampBoard.CaptureCampHubBingoPlacementPersist();
    }

    /// <summary>
    /// The check comes before the commit as well, since outside the camp
    /// CommitHubPreparationIntoSave would still write the live hero into the save.
    /// </summary>
    public void PersistHubPreparationNow()
    {
        if (!ShouldPersistHubPreparation()) return;
        CommitHubPreparationIntoSave(false);
        SaveNowIfAllowed();
    }

    /// <summary>
    /// Changes the save in memory before copying it, and in the camp the kept board too. The
    /// inventory in the snapshot is the one last committed, since this commit leaves it out.
    /// </summary>
    public HubPreparationSnapshot CreateHubPreparationSnapshot(bool includeBlessings)
    {
        CommitHubPreparationIntoSave(includeBlessings);
        return CreateSavedHubPreparationSnapshot();
    }

    /// <summary>
    /// Commits nothing first, so changes to the live hero since the last commit are missing from
    /// it.
    /// </summary>
    public HubPreparationSnapshot CreateSavedHubPreparationSnapshot() => new()
    {
        player = Copy(Player1),
        inventory = Copy(ActiveRun.inventory),
        campBlessSeed = Progress.campBlessSeed,
        campTempleBlessingConsumedThisCycle = Progress.campTempleBlessingConsumedThisCycle,
    };

    /// <summary>Back in the camp, as it was left.</summary>
    public void RestoreHubPreparationSnapshot(HubPreparationSnapshot? snapshot)
    {
        if (snapshot is null) return;
        ActiveRunData run = ActiveRun;
        (int multiplier, float scale) = (run.runRewardMultiplier, run.runRewardScale);
        // Sets the reward multiplier and scale to 1, which is why both were read above and are put
        // back below.
        ClearInvalidRunSessionIdentity(run);
        InvalidatePersistedActiveRunSnapshot();
        (run.runRewardMultiplier, run.runRewardScale, run.runtimeStageLoop) = (multiplier, scale, 0);
        (run.player, run.inventory) = (Copy(snapshot.player), Copy(snapshot.inventory));
        // Must follow the copying of the player, which would otherwise replace the overlaid board
        // and stones.
        CampBoard.OverlayCampHubBingoPlacementPersist(run.player);
        PlayerType hero = ClampPlayerType(snapshot.player.playerType);
        (Local.selectedPlayerType, run.player.playerType, run.player.playerId) = (hero, hero, BuildLegacyPlayerId(hero));

        ProgressSave progress = run.progress;
        ClearRunPlace(progress);
        (progress.gameMode, progress.currentStage, progress.currentFloorInStage) = (GameModeType.Normal, StageType.Camp, 1);
        progress.campBlessSeed = snapshot.campBlessSeed;
        progress.campTempleBlessingConsumedThisCycle = snapshot.campTempleBlessingConsumedThisCycle;
        progress.campReturnedFromDungeonThisRun = true;

        // Brings the live run in line with the restored save. Without it the next commit would
        // write the old hero and boards over what was just restored.
        LoadSaveIntoRuntime();
        // Taken after loading, which may still have corrected the saved board size.
        CampBoard.CaptureCampHubBingoPlacementPersist();
        SaveNowIfAllowed();
    }
}
