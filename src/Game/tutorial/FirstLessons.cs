using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>New players don't begin in the camp, but in a cell where they have their first lessons.</summary>
public sealed class FirstLessons(GameManager game)
{
    public bool AreDue(SaveLoadDataManager save) =>
        game.forceTutorial || (Game.Find<School>() is not null && !save.Server.tutorialDone);

    /// <summary>
    /// Marks all lessons as taught for accounts that are older than the lessons. Call it before <see cref="AreDue"/>.
    /// </summary>
    public void ExcuseVeterans(SaveLoadDataManager save)
    {
        if (game.forceTutorial || Game.Find<School>() is null)
            return;
        if (CheatSettings.SkipTutorial)
            game.LessonRecords.FinishAll();
        bool hasPlayed =
            save.Server.deathCount > 0
            || save.Server.clearCount > 0
            || save.Server.highestNormalStageCleared >= 0
            || save.Local.deathCount > 0
            || save.Continues.Waiting is not null;
        // With lessons, nobody can leave the camp without lighting its fire. So this account is older than the lessons.
        if (hasPlayed && !save.IsCampBonfireInteractCompleted)
            game.LessonRecords.FinishAll();
    }

    public void Begin(SaveLoadDataManager save)
    {
        StageManager stages = StageManager.Instance;
        game.Rooms.LeaveStage();
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: true);
        save.Progress.gameMode = GameModeType.Normal;
        save.InitRuntimeDefaults(
            gold: 0,
            keys: 3,
            pickaxes: 0,
            clearStacks: true,
            resetBless: true,
            resetBingo: true,
            resetVitals: true,
            karmaPoints: 0,
            karmaGaugePoints: 0
        );
        ItemManager.Instance.BootFromSave(true);
        BingoManager.Instance.SetBoardSize(BingoSize.Size3x3);
        TutorialManager lessons = TutorialManager.Instance;
        // A lesson that is still running would wait for ever.
        lessons.StopTutorialSequence();
        lessons.ResetHandledFloors();
        lessons.ResetBlessingCount();
        lessons.IsTutorialActive = true;
        game.SetState(GameManager.GameState.Tutorial);
        stages.BeginStage(StageType.Tutorial);
        save.BeginRun();
        RoomController room = stages.GetRoom(0)?.instantiatedRoom?.Get<RoomController>()
            ?? throw new InvalidOperationException("The first lesson has no room.");
        game.Rooms.LeaveFor(room);
        game.SpawnPlayerAt(RoomChange.StartOf(room, game.currentPlayerType), -1);
        game.Rooms.ComeInto(room);
        FixedCanvasManager.Instance.SetPanelForState(game.CurrentState);
        game.BroadcastRoomStart(room.roomData);
    }

    /// <summary>
    /// Call it as soon as the hero leaves the first of their floors: a player who quits from then on begins in the camp
    /// next time.
    /// </summary>
    public void Finish()
    {
        // This account is newer than the lesson on karma, even if it hasn't had it yet.
        KarmaVeterans.RuleOut(AuthRuntimeContext.Uid);
        game.LessonRecords.Finish(TaughtLesson.First);
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.TutorialCompleted);
    }

    /// <summary>Stops and hides everything that belongs to them.</summary>
    public static void Stop()
    {
        FixedCanvasManager.Instance.HideTutorialSkip();
        TutorialManager lessons = TutorialManager.Instance;
        lessons.StopTutorialSequence();
        lessons.Rooms.Forget();
        lessons.HideMilestone();
        lessons.IsTutorialActive = false;
    }

    /// <summary>Leaves out what is left of them, and brings the hero straight into the camp.</summary>
    public void Skip()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CurrentStage != StageType.Tutorial)
            return;
        InAppReviewService.MarkTutorialSkipUsed();
        Stop();
        Game.Own<UntaughtPresses>().Expect();
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, onCampEntered: () =>
        {
            Finish();
            game.LessonRecords.Finish(TaughtLesson.Karma);
        });
    }

    /// <summary>Tells others that they are done, once the server knows it.</summary>
    internal static void Report(TutorialSetDoneResponse answer)
    {
        if (answer.changed)
            AnalyticsEventManager.Instance.LogTutorialFullComplete(
                "game_manager_set_tutorial_done",
                serverChanged: true
            );
        EventManager.Instance.OnTutorialClearedReported?.Invoke();
    }

    /// <summary>
    /// A game that has this part teaches new players. Other games, as in most tests, have no lessons.
    /// </summary>
    public sealed class School;
}
