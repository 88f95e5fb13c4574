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
        On("first camp", Key.C, static () => Camp(Learnt.Floors));
        On("first defeat", Key.F, Fall);
        On("waking up", Key.Z, static () => Camp(Learnt.Defeat));
        On("heroes", Key.P, static () => Camp(Learnt.WakingUp));
        On("seeds", Key.T, static () => Camp(Learnt.Heroes));
    }

    protected override void Started()
    {
        GameManager game = GameManager.Instance;
        if (!Save.IsInitialized)
            Save.InitializeFromLocal();
        game.SyncPlayerTypeFromSave();
        TransitionCanvasManager.Instance.Opening.LeaveOut();
        game.FirstLessons.Begin(Save);
    }

    /// <summary>
    /// The lessons, in the order in which they come. A player who has had one has also had those before it.
    /// </summary>
    enum Learnt
    {
        Floors,
        Camp,
        Defeat,
        WakingUp,
        Heroes,
    }

    static void Learn(Learnt last)
    {
        ServerAuthorityData known = Save.Server;
        known.tutorialDone = known.karmaTutorialDone = true;
        known.campTutorialDone = Save.Local.campBonfireInteractCompleted = last >= Learnt.Camp;
        known.deathTutorialStarted = known.deathTutorialDone = last >= Learnt.Defeat;
        known.campWakeUpTutorialDone = last >= Learnt.WakingUp;
        known.heroPickUpTutorialDone = last >= Learnt.Heroes;
        known.astraContentUnlockTutorialDone = false;
        // The lesson about seeds waits until they pay for a first star.
        known.starSeed = Math.Max(known.starSeed, AstraManager.GetUpgradeCostForStatLevel(1));
        TutorialManager.Instance.StopTutorialSequence();
        TutorialManager.Instance.ResetHandledFloors();
        TutorialManager.Instance.IsTutorialActive = false;
        GameManager.Instance.Arrival.News.ComeHome();
    }

    static void Camp(Learnt last)
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        Learn(last);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    static void Fall()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        Learn(Learnt.Camp);
        game.LessonRecords.Finish(TaughtLesson.Defeat);
        game.Waking.Come(hasFallen: true);
    }
}
