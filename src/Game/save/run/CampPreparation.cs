/// <summary>Keeps the preparations for the next run, also while another mode is played in between.</summary>
public sealed class CampPreparation(SaveLoadDataManager save, SaveText text)
{
    public CampBoard Board { get; } = new(save);

    public bool IsHere =>
        !save.ActiveRun.runInProgress
        && save.CurrentGameMode == GameModeType.Normal
        && save.CurrentStage == StageType.Camp;

    /// <summary>Copies the hero and his board into the save. Gold and stacks there stay as they are.</summary>
    public void Commit()
    {
        save.Live.CommitHero(save.Player1);
        if (IsHere)
            Board.Keep();
    }

    public void Save()
    {
        if (!IsHere)
            return;
        Commit();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    public SaveLoadDataManager.HubPreparationSnapshot Capture()
    {
        Commit();
        return ToSnapshot();
    }

    /// <summary>The preparations as they were last saved.</summary>
    public SaveLoadDataManager.HubPreparationSnapshot ToSnapshot() =>
        new()
        {
            player = text.Copy(save.Player1),
            inventory = text.Copy(save.ActiveRun.inventory),
            campBlessSeed = save.Progress.campBlessSeed,
            campTempleBlessingConsumedThisCycle = save.Progress.campTempleBlessingConsumedThisCycle,
        };

    /// <summary>Puts the save back into the camp, with everything as the player left it.</summary>
    public void Restore(SaveLoadDataManager.HubPreparationSnapshot? snapshot)
    {
        if (snapshot is null)
            return;
        ActiveRunData run = save.ActiveRun;
        // These two stay as the last run had them, until the next one sets its own.
        int multiplier = run.runRewardMultiplier;
        float scale = run.runRewardScale;
        EmptyRun.ForgetSession(run);
        save.Checkpoints.Forget();
        run.runRewardMultiplier = multiplier;
        run.runRewardScale = scale;
        run.runtimeStageLoop = 0;
        run.player = text.Copy(snapshot.player);
        run.inventory = text.Copy(snapshot.inventory);
        save.Live.KeepAccountItems(run.inventory);
        Board.LoadInto(run.player);
        PlayerType hero = HeroRecords.Clamp(snapshot.player.playerType);
        save.Local.selectedPlayerType = hero;
        run.player.playerType = hero;
        run.player.playerId = HeroRecords.IdOf(hero);

        ProgressSave progress = run.progress;
        EmptyRun.ForgetPlace(progress);
        progress.gameMode = GameModeType.Normal;
        progress.currentStage = StageType.Camp;
        progress.currentFloorInStage = 1;
        progress.campBlessSeed = snapshot.campBlessSeed;
        progress.campTempleBlessingConsumedThisCycle = snapshot.campTempleBlessingConsumedThisCycle;
        progress.campReturnedFromDungeonThisRun = true;

        save.Live.Load();
        Board.Keep();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }
}
