using Engine;

/// <summary>
/// A run that a developer has jumped into. The hero keeps his blessings and his board, and nothing that happens there
/// counts for the account.
/// </summary>
public sealed class JumpedRun(GameManager game)
{
    /// <summary>Until the hero is home again.</summary>
    public bool IsUnderWay { get; private set; }

    /// <summary>Where the campaign has this stage for the first time; null if it doesn't.</summary>
    public static CampaignStageRoute? Find(StageType stage)
    {
        foreach (CampaignChapterDefinition chapter in StageManager.Instance.CampaignCatalog.chapters)
            for (
                int index = 0;
                chapter.TryGetStageSetting(CampaignDifficulty.Normal, index, out StageSetting? setting);
                index++
            )
                if (setting.stageType == stage)
                    return new() { chapterId = chapter.chapterId, stageIndex = index };
        return null;
    }

    public static bool CanBegin(StageType stage) =>
        stage == StageType.Camp || StageManager.Instance.TryGetSpecialMap(stage, out _) || Find(stage) is not null;

    public void Forget()
    {
        IsUnderWay = false;
        StageManager.Instance.ClearCampaignStageCheatRouteOverride();
    }

    /// <summary>Begins on the first floor. The run has no id, so the server learns nothing of it.</summary>
    /// <param name="stage">The stage at the route.</param>
    /// <param name="followsChapter">Whether the next stage of the chapter comes after it.</param>
    public void Begin(CampaignStageRoute route, StageType stage, bool followsChapter)
    {
        game.RunStart.Begin(Prepare, stage);
        Log.Info($"[Cheat] jumped to {stage}. route={route.chapterId}:{route.difficulty}:{route.stageIndex}");

        void Prepare()
        {
            StageManager stages = StageManager.Instance;
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            Leave();
            EmptyRun.ForgetPlace(save.Progress);
            EmptyRun.ForgetSession(save.ActiveRun);
            save.Checkpoints.Forget();
            save.ActiveRun.campaignRoute = null;
            save.ActiveRun.normalStageIndex = route.stageIndex;
            stages.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
            // In the first chapter the number of the stage is enough.
            if (followsChapter || route.chapterId != StageManager.FirstChapterId)
                stages.SetCampaignStageCheatRouteOverride(route);
        }
    }

    public void Begin(SpecialMapRegistry.Entry map)
    {
        Leave();
        StageEntry.Build(map.gameMode);
    }

    /// <summary>Goes on with another stage of a classic run, on its last floor.</summary>
    public void GoOn(SaveLoadDataManager save, StageManager stages, int segment)
    {
        LeaveStage();
        stages.Segments.GoTo(segment);
        game.Stages.Begin(ClassicSegments.StageOf(segment));
        save.Progress.currentFloorInStage = StageManager.ClassicSegmentFloorCount - 1;
        stages.SyncFromProgress();
        game.StartSavedRoom();
    }

    /// <summary>
    /// After a run without a result, begins the stage that a developer has chosen for this. Returns false if the hero
    /// goes home.
    /// </summary>
    public bool TryBeginWhereChosen()
    {
        StageType stage = CheatSettings.BootStageOverride;
        if (stage is StageType.None or StageType.Camp)
            return false;
        if (StageManager.Instance.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map))
            Begin(map);
        else
        {
            SaveLoadDataManager.Instance.ResetRunProgress(
                saveNow: false,
                startFloor: 0,
                keepKarma: false,
                karmaShopHubZeroRunCurrency: false
            );
            Begin(Find(stage)!, stage, followsChapter: false); // Only stages that can begin can be chosen.
        }
        return true;
    }

    /// <summary>
    /// Ends the stage and saves what the hero has, since the hero of the next stage is made from it. He stands there
    /// even if he has fallen here.
    /// </summary>
    public void LeaveStage()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // If the player is still being asked whether to continue an older run, the answer is no.
        if (save.Continues.IsNormalWaiting)
        {
            game.Interrupted.StopAsking();
            save.Continues.Forget();
        }
        game.SyncLiveRunStateForCheckpoint();
        // The line above keeps them only for a run that can be continued.
        if (game.ActivePlayer is { } hero)
            save.SyncBlessingsFromPlayer(hero);
        game.AbortBossCinematicsForForfeit();
        game.Rooms.LeaveStage();
        game.onGameStop = false;
        TutorialManager.Instance.IsTutorialActive = false;
    }

    void Leave()
    {
        LeaveStage();
        Forget();
        game.PlayClock.Fold();
        IsUnderWay = true;
    }
}
