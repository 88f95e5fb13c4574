/// <summary>What the player has been taught, and which lessons wait for him in the lobby of the camp.</summary>
public sealed class LessonState
{
    /// <summary>Each homecoming of a newcomer brings one of them, in this order.</summary>
    static readonly IReadOnlyList<TutorialStepType> _ofHomecomings =
    [
        TutorialStepType.KarmaShopReturn,
        TutorialStepType.CampWakeUp,
        TutorialStepType.HeroPickUp,
        TutorialStepType.AstraContentUnlock,
    ];

    readonly HashSet<TutorialStepType> _done = [],
        _expected = [];

    /// <summary>The hero has stepped aside once.</summary>
    public bool HasDodged { get; set; }

    public int Count => _done.Count;
    public TutorialStepType Last => _done.Count == 0 ? TutorialStepType.None : _done.Max();

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static bool IsFirstRun =>
        Save.CurrentGameMode == GameModeType.Normal
        && Save.CurrentStage is not (StageType.Tutorial or StageType.Camp)
        && Save.IsCampTutorialDone;

    public bool IsDone(TutorialStepType step) => _done.Contains(step);

    public void Finish(TutorialStepType step) => _done.Add(step);

    public bool IsExpected(TutorialStepType step) => _expected.Contains(step);

    public void Expect(TutorialStepType step, bool isExpected)
    {
        if (isExpected)
            _expected.Add(step);
        else
            _expected.Remove(step);
    }

    /// <summary>Call it when the hero goes from Hazel into the lobby, where the next lessons wait for him.</summary>
    public void ExpectTours()
    {
        NewThings news = GameManager.Instance.Arrival.News;
        bool mayBegin = news.MayOpen;
        Expect(TutorialStepType.CampWakeUp, mayBegin && Save.IsDeathTutorialDone && !Save.IsCampWakeUpTutorialDone);
        Expect(TutorialStepType.HeroPickUp, mayBegin && !Save.IsHeroPickUpTutorialDone);
        // The lesson on Astra waits until the player can pay for a first star.
        Expect(
            TutorialStepType.AstraContentUnlock,
            news.MayShowUseOf(ItemIDType.StarSeed)
                && Save.IsHeroPickUpTutorialDone
                && !Save.IsAstraContentUnlockTutorialDone
                && AstraManager.CanPayFirstStar
        );
    }

    /// <summary>
    /// After how many more runs he comes home to that lesson, which he hasn't had yet; 0 when he is on the way to it.
    /// </summary>
    public static int RunsUntil(TutorialStepType lesson)
    {
        TutorialStepType next = _ofHomecomings.First(static step => !WasTaught(step));
        int before = _ofHomecomings.TakeWhile(step => step != lesson).Count(static step => !WasTaught(step));
        GameManager play = GameManager.Instance;
        bool isNextAhead =
            play.CurrentState == GameManager.GameState.InRun
            || TutorialManager.Instance.CurrentStep == next
            || play.CurrentRoom is { Type: RoomType.KarmaShop }
                && (next == TutorialStepType.KarmaShopReturn || play.Arrival.News.MayOpen);
        return isNextAhead ? before : before + 1;
    }

    /// <summary>Takes away a lesson that waits for the hero. False when it didn't.</summary>
    public bool TryTake(TutorialStepType step) => _expected.Remove(step);

    public void Forget()
    {
        _done.Clear();
        _expected.Clear();
        HasDodged = false;
    }

    /// <summary>
    /// Reads from the save what was taught. Some lessons come again when the save doesn't know of them.
    /// </summary>
    public void Read()
    {
        if (!Save.IsInitialized)
            return;
        Set(Save.IsCampBonfireInteractCompleted, TutorialStepType.CampArrival, TutorialStepType.CampBonfireInteract);
        Set(
            Save.IsDeathTutorialDone,
            TutorialStepType.KarmaShop,
            TutorialStepType.KarmaShopReturn,
            TutorialStepType.GameOver
        );
        Set(Save.IsCampWakeUpTutorialDone, TutorialStepType.CampWakeUp);
        // What was taught since the start stays taught, even if the save doesn't know of it.
        if (Save.IsHeroPickUpTutorialDone)
            _done.Add(TutorialStepType.HeroPickUp);
        if (Save.IsAstraContentUnlockTutorialDone)
            _done.Add(TutorialStepType.AstraContentUnlock);
        if (Save.IsKarmaTutorialDone)
            _done.UnionWith([TutorialStepType.Karma, TutorialStepType.AfterKarma]);
        if (Save.Server.tutorialDone)
            _done.Add(TutorialStepType.EnemyEncounter);
    }

    /// <summary>Whether the account was taught that step, on whatever device.</summary>
    public static bool WasTaught(TutorialStepType type) =>
        type switch
        {
            TutorialStepType.CampArrival or TutorialStepType.CampBonfireInteract => Save.IsCampBonfireInteractCompleted,
            TutorialStepType.KarmaShop or TutorialStepType.KarmaShopReturn => Save.IsDeathTutorialDone,
            TutorialStepType.Karma => Save.IsKarmaTutorialDone,
            TutorialStepType.CampWakeUp => Save.IsCampWakeUpTutorialDone,
            TutorialStepType.HeroPickUp => Save.IsHeroPickUpTutorialDone,
            TutorialStepType.AstraContentUnlock => Save.IsAstraContentUnlockTutorialDone,
            _ => false,
        };

    /// <summary>
    /// Whether a step may be taught where the hero is. Most belong to the floors of the lessons; cards of karma are
    /// taught in the first run that leaves the camp.
    /// </summary>
    public bool HasItsPlace(TutorialStepType type) =>
        type switch
        {
            TutorialStepType.CampArrival
            or TutorialStepType.CampBonfireInteract
            or TutorialStepType.GameOver
            or TutorialStepType.KarmaShop
            or TutorialStepType.KarmaShopReturn
            or TutorialStepType.CampWakeUp
            or TutorialStepType.PrisonClear
            or TutorialStepType.HeroPickUp
            or TutorialStepType.AstraContentUnlock => true,
            TutorialStepType.Karma => IsFirstRun && !Save.IsKarmaTutorialDone,
            TutorialStepType.AfterKarma => IsFirstRun && IsDone(TutorialStepType.Karma),
            _ => false,
        };

    /// <summary>False when the hero comes to a lesson too early: what it speaks of hasn't happened yet.</summary>
    public bool IsDue(TutorialStepType type) =>
        type switch
        {
            TutorialStepType.AfterDodge => HasDodged,
            TutorialStepType.Pickaxe => BlessingLessons.IsWallLeft,
            TutorialStepType.Bless2 => IsDone(TutorialStepType.Bless),
            TutorialStepType.Floor2Arrival => IsDone(TutorialStepType.AfterBless2),
            _ => true,
        };

    void Set(bool isDone, params TutorialStepType[] steps)
    {
        if (isDone)
            _done.UnionWith(steps);
        else
            _done.ExceptWith(steps);
    }
}
