/// <summary>
/// Decides which lesson a newcomer finds in the camp. He gets only one each time he comes home from a run.
/// </summary>
public sealed class HomecomingLessons(TutorialManager lessons)
{
    /// <summary>The lessons of the lobby. Each waits for the end of those before it.</summary>
    static readonly IReadOnlyList<Turn> _inLobby =
    [
        new(
            TutorialStepType.CampWakeUp,
            MayOpen: static news => news.MayOpen,
            IsDue: static () => Save.IsDeathTutorialDone
        ),
        new(TutorialStepType.HeroPickUp, MayOpen: static news => news.MayOpen, IsDue: static () => true),
        new(
            TutorialStepType.AstraContentUnlock,
            // It may also follow the result of the run that has just explained star seeds.
            MayOpen: static news => news.MayShowSeeds,
            // It waits until the player can pay for a first star. Reni stands in the lobby once she is expected there.
            IsDue: static () => Save.IsHeroPickUpTutorialDone && AstraManager.CanPayFirstStar,
            MustBeExpected: true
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

    /// <summary>Call it before the lobby is built, where the next lessons wait for the hero.</summary>
    public void Expect()
    {
        foreach (Turn turn in _inLobby)
            lessons.State.Expect(turn.Lesson, IsAhead(turn.Lesson) && turn.MayOpen(Play.Arrival.News) && turn.IsDue());
    }

    /// <summary>Chooses the lesson for the lobby, and takes it off the list of those that wait.</summary>
    public TutorialStepType Take()
    {
        if (!Save.IsCampBonfireInteractCompleted)
            return TutorialStepType.CampArrival;
        NewThings news = Play.Arrival.News;
        // Whoever already owns the hero that a lesson gives doesn't need it.
        if (news.MayOpen && Save.IsCampWakeUpTutorialDone && HeroTour.IsOwned)
            Play.LessonRecords.Finish(TaughtLesson.Heroes);
        Turn? next = _inLobby.FirstOrDefault(turn => IsAhead(turn.Lesson));
        if (next is null || !next.MayOpen(news) || !HasCome(next))
            return TutorialStepType.None;
        lessons.State.Expect(next.Lesson, false);
        return next.Lesson;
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

    bool HasCome(Turn turn) => lessons.State.IsExpected(turn.Lesson) || (!turn.MustBeExpected && turn.IsDue());

    /// <param name="MayOpen">Whether something new may open now. A newcomer gets only one thing at a time.</param>
    /// <param name="IsDue">Whether the player has come far enough.</param>
    /// <param name="MustBeExpected">
    /// It only comes when it was due as the lobby was built. The others also come when they are due later.
    /// </param>
    sealed record Turn(
        TutorialStepType Lesson,
        Func<NewThings, bool> MayOpen,
        Func<bool> IsDue,
        bool MustBeExpected = false
    );
}
