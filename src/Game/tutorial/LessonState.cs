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
        TutorialManager lessons = TutorialManager.Instance;
        TutorialStepType next = _ofHomecomings.First(step => !lessons.Steps[step].WasTaught);
        int before = _ofHomecomings.TakeWhile(step => step != lesson).Count(step => !lessons.Steps[step].WasTaught);
        GameManager play = GameManager.Instance;
        // A hero who is in a run, or still on his way from one, has his next lesson ahead of him.
        bool isNextAhead =
            play.CurrentState == GameManager.GameState.InRun
            || lessons.CurrentStep == next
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
    /// Takes over from the save what was taught. Some lessons come again if the save no longer counts them as taught.
    /// </summary>
    public void Read(IEnumerable<TutorialStepData> lessons)
    {
        if (!Save.IsInitialized)
            return;
        foreach (TutorialStepData lesson in lessons)
            if (lesson.IsSaved is { } isTaught)
                _ = isTaught ? _done.Add(lesson.stepType) : _done.Remove(lesson.stepType);
    }
}
