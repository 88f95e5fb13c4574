using Engine;

/// <summary>
/// All lessons of a new player, each one key away: N leads to the next taught floor, C into his first camp, F to Hazel
/// after his first defeat, Z to the morning after it, P to the lesson about heroes and T to the one about seeds. K lets
/// all foes fall.
/// </summary>
public sealed class LessonTryout : Tryout
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    protected override void Created()
    {
        Game.Add(new FirstLessons.School());
        On("next floor", Key.N, static () => GameManager.Instance.MoveToNextFloor());
        On("fell foes", Key.K, static () => GameManager.Instance.CurrentRoom?.KillAllEnemies());
        On("first camp", Key.C, static () => Camp(0));
        On("first defeat", Key.F, Fall);
        On("waking up", Key.Z, static () => Camp(2));
        On("heroes", Key.P, static () => Camp(3));
        On("seeds", Key.T, static () => Camp(4));
    }

    protected override void Started()
    {
        GameManager game = GameManager.Instance;
        if (!Save.IsInitialized)
            Save.InitializeFromLocal();
        game.SyncPlayerTypeFromSave();
        // The lessons alone, without their story.
        TransitionCanvasManager.Instance.Opening.firstRunOpeningRoot = null;
        game.FirstLessons.Begin(Save);
    }

    /// <param name="learnt">Of first floors and camp, defeat, waking up, and heroes.</param>
    static void Learn(int learnt)
    {
        ServerAuthorityData known = Save.Server;
        known.tutorialDone = known.karmaTutorialDone = true;
        known.campTutorialDone = Save.Local.campBonfireInteractCompleted = learnt > 0;
        known.deathTutorialStarted = known.deathTutorialDone = learnt > 1;
        known.campWakeUpTutorialDone = learnt > 2;
        known.heroPickUpTutorialDone = learnt > 3;
        known.astraContentUnlockTutorialDone = false;
        TutorialManager.Instance.StopTutorialSequence();
        TutorialManager.Instance.ResetHandledFloors();
        TutorialManager.Instance.IsTutorialActive = false;
        GameManager.Instance.Arrival.News.ComeHome();
        TutorialManager.Instance.State.ExpectTours();
        // Here she also comes to somebody without seeds.
        TutorialManager.Instance.PendingAstraContentUnlock = learnt > 3;
    }

    static void Camp(int learnt)
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        Learn(learnt);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    static void Fall()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        Learn(1);
        game.LessonRecords.BeginDeathLesson();
        game.Waking.Come(hasFallen: true);
    }
}
