using Engine;

/// <summary>
/// All lessons of a new player, each one key away: N leads to the next taught floor, C into his first camp, F to Hazel
/// after his first defeat, Z to the morning after it, P to the lesson about heroes and T to the one about seeds. K lets
/// all foes fall.
/// </summary>
public sealed class LessonTryout : Tryout
{
    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;

    protected override void Created()
    {
        Game.Add(new FirstLessons.School());
        On("next floor", Key.N, static () => GameManager.Instance?.MoveToNextFloor());
        On("fell foes", Key.K, static () => GameManager.Instance?.CurrentRoom?.KillAllEnemies());
        On("first camp", Key.C, static () => Camp(0));
        On("first defeat", Key.F, Fall);
        On("waking up", Key.Z, static () => Camp(2));
        On("heroes", Key.P, static () => Camp(3));
        On("seeds", Key.T, static () => Camp(4));
    }

    protected override void Started()
    {
        if (GameManager.Instance is not { } game || Save is not { } save)
            return;
        if (!save.IsInitialized)
            save.InitializeFromLocal();
        game.SyncPlayerTypeFromSave();
        // The lessons alone, without their story.
        if (TransitionCanvasManager.InstanceOrNone is { } covers)
            covers.firstRunOpeningRoot = null;
        game.FirstLessons.Begin(save);
    }

    /// <param name="learnt">Of first floors and camp, defeat, waking up, and heroes.</param>
    static void Learn(int learnt)
    {
        if (Save is not { Server: var known } save)
            return;
        known.tutorialDone = known.karmaTutorialDone = true;
        known.campTutorialDone = save.Local.campBonfireInteractCompleted = learnt > 0;
        known.deathTutorialStarted = known.deathTutorialDone = learnt > 1;
        (known.campWakeUpTutorialDone, known.heroPickUpTutorialDone, known.astraContentUnlockTutorialDone) = (
            learnt > 2,
            learnt > 3,
            false
        );
        TutorialManager.InstanceOrNone?.StopTutorialSequence();
        TutorialManager.InstanceOrNone?.ResetHandledFloors();
        TutorialManager.InstanceOrNone?.IsTutorialActive = false;
        GameManager.InstanceOrNone?.Arrival.News.ComeHome();
        TutorialManager.InstanceOrNone?.ExpectTours();
        // Here she also comes to somebody without seeds.
        TutorialManager.InstanceOrNone?.PendingAstraContentUnlock = learnt > 3;
    }

    static void Camp(int learnt)
    {
        if (GameManager.Instance is not { onTransition: false } game)
            return;
        Learn(learnt);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    static void Fall()
    {
        if (GameManager.Instance is not { onTransition: false } game)
            return;
        Learn(1);
        game.LessonRecords.BeginDeathLesson();
        game.Waking.Come(hasFallen: true);
    }
}
