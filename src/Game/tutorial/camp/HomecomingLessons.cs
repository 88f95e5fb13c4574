/// <summary>
/// Decides which lesson a newcomer finds in the camp. He gets only one each time he comes home from a run.
/// </summary>
public sealed class HomecomingLessons(TutorialManager lessons)
{
    /// <summary>The lessons of the lobby, in their order. Each comes until the player has had it.</summary>
    static readonly IReadOnlyList<Turn> _inLobby =
    [
        new(
            TutorialStepType.CampWakeUp,
            IsExpected: static news => news.MayOpen && Save.IsDeathTutorialDone,
            IsNext: static isExpected => isExpected || Save.IsDeathTutorialDone
        ),
        new(
            TutorialStepType.HeroPickUp,
            IsExpected: static news => news.MayOpen,
            IsNext: static _ => Save.IsCampWakeUpTutorialDone
        ),
        new(
            TutorialStepType.AstraContentUnlock,
            // It waits until the player can pay for a first star.
            IsExpected: static news =>
                news.MayShowSeeds && Save.IsHeroPickUpTutorialDone && AstraManager.CanPayFirstStar,
            IsNext: static isExpected => isExpected && Save.IsHeroPickUpTutorialDone
        ),
    ];

    /// <summary>Before them comes the last one of Hazel's room.</summary>
    static readonly IReadOnlyList<TutorialStepType> _inOrder =
    [
        TutorialStepType.KarmaShopReturn,
        .. _inLobby.Select(static turn => turn.Lesson),
    ];

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Whether it is one of the lobby. After these the player goes on with what is left to do there.</summary>
    public static bool IsTour(TutorialStepType lesson) => _inLobby.Any(turn => turn.Lesson == lesson);

    /// <summary>Call it when the hero goes from Hazel into the lobby, where the next lessons wait for him.</summary>
    public void Expect()
    {
        foreach (Turn turn in _inLobby)
            lessons.State.Expect(turn.Lesson, IsAhead(turn.Lesson) && turn.IsExpected(Play.Arrival.News));
    }

    /// <summary>Chooses the lesson for the lobby, and takes it off the list of those that wait.</summary>
    public TutorialStepType Take()
    {
        if (!Save.IsCampBonfireInteractCompleted)
            return TutorialStepType.CampArrival;
        NewThings news = Play.Arrival.News;
        bool isAwake = Save.IsCampWakeUpTutorialDone;
        // The lesson on star seeds may also follow the result of the run that has just explained them.
        if (!news.MayOpen && !(isAwake && Save.IsHeroPickUpTutorialDone && news.MayShowSeeds))
            return TutorialStepType.None;
        // Whoever already owns the hero that a lesson gives doesn't need it.
        if (isAwake && HeroTour.IsOwned)
            Play.LessonRecords.FinishHeroes();
        TutorialStepType next = _inLobby
            .FirstOrDefault(turn => IsAhead(turn.Lesson) && turn.IsNext(lessons.State.IsExpected(turn.Lesson)))
            .Lesson;
        lessons.State.Expect(next, false);
        return next;
    }

    /// <summary>
    /// How many more runs the player has to begin before he comes home to that lesson; 0 when he is on his way to it
    /// already, or has had it.
    /// </summary>
    public int RunsUntil(TutorialStepType lesson)
    {
        if (!IsAhead(lesson))
            return 0;
        TutorialStepType next = _inOrder.First(IsAhead);
        int before = _inOrder.TakeWhile(step => step != lesson).Count(IsAhead);
        // A hero who is in a run, or still on his way from one, has his next lesson ahead of him.
        bool isNextAhead =
            Play.CurrentState == GameManager.GameState.InRun
            || lessons.CurrentStep == next
            || Play.CurrentRoom is { Type: RoomType.KarmaShop }
                && (next == TutorialStepType.KarmaShopReturn || Play.Arrival.News.MayOpen);
        return isNextAhead ? before : before + 1;
    }

    bool IsAhead(TutorialStepType lesson) => !lessons.Steps[lesson].WasTaught;

    /// <param name="IsExpected">Whether it waits for a hero who now goes into the lobby.</param>
    /// <param name="IsNext">Whether it begins there, if no earlier one does. Told whether it was expected.</param>
    readonly record struct Turn(TutorialStepType Lesson, Func<NewThings, bool> IsExpected, Func<bool, bool> IsNext);
}
