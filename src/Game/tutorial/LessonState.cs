/// <summary>What the player has been taught, and which lessons wait for him in the lobby of the camp.</summary>
public sealed class LessonState
{
    /// <summary>A newcomer gets one of these lessons each time he comes home from a run, in this order.</summary>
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
    static bool IsInNormalRun =>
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
            news.MayShowSeeds
                && Save.IsHeroPickUpTutorialDone
                && !Save.IsAstraContentUnlockTutorialDone
                && AstraManager.CanPayFirstStar
        );
    }

    /// <summary>
    /// How many more runs the player has to begin before he comes home to a lesson that he hasn't had yet; 0 when he is
    /// on his way to it already.
    /// </summary>
    public static int RunsUntil(TutorialStepType lesson)
    {
        TutorialStepType next = _ofHomecomings.First(static step => !WasTaught(step));
        int before = _ofHomecomings.TakeWhile(step => step != lesson).Count(static step => !WasTaught(step));
        GameManager play = GameManager.Instance;
        // A hero who is in a run, or still on his way from one, has his next lesson ahead of him.
        bool isNextAhead =
            play.CurrentState == GameManager.GameState.InRun
            || TutorialManager.Instance.CurrentStep == next
            || play.CurrentRoom is { Type: RoomType.KarmaShop }
                && (next == TutorialStepType.KarmaShopReturn || play.Arrival.News.MayOpen);
        return isNextAhead ? before : before + 1;
    }

    /// <summary>Takes a lesson off the list of those that wait for the hero. False when it wasn't there.</summary>
    public bool TryTake(TutorialStepType step) => _expected.Remove(step);

    public void Forget()
    {
        _done.Clear();
        _expected.Clear();
        HasDodged = false;
    }

    /// <summary>
    /// Reads from the save what was taught. Some lessons come again if the save no longer counts them as taught.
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
        // These stay taught until the game is closed, even if the save doesn't count them.
        if (Save.IsHeroPickUpTutorialDone)
            _done.Add(TutorialStepType.HeroPickUp);
        if (Save.IsAstraContentUnlockTutorialDone)
            _done.Add(TutorialStepType.AstraContentUnlock);
        if (Save.IsKarmaTutorialDone)
            _done.UnionWith([TutorialStepType.Karma, TutorialStepType.AfterKarma]);
        if (Save.Server.tutorialDone)
            _done.Add(TutorialStepType.EnemyEncounter);
    }

    /// <summary>Whether the account has had that lesson, on any device.</summary>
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
    /// Whether a step may also be taught outside the floors that teach. Karma cards, for example, are explained in the
    /// first run that begins in the camp.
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
            TutorialStepType.Karma => IsInNormalRun && !Save.IsKarmaTutorialDone,
            TutorialStepType.AfterKarma => IsInNormalRun && IsDone(TutorialStepType.Karma),
            _ => false,
        };

    /// <summary>
    /// False when it is too early for a lesson, since what it speaks of hasn't happened yet, or when it was said on
    /// another way already.
    /// </summary>
    public bool IsDue(TutorialStepType type) =>
        type switch
        {
            TutorialStepType.AfterDodge => HasDodged && !IsDone(TutorialStepType.AfterDodge),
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
