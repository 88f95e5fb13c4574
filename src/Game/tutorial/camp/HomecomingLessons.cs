/// <summary>
/// Decides which lesson a newcomer finds in the camp. He gets only one each time he comes home from a run.
/// </summary>
public sealed class HomecomingLessons(TutorialManager lessons)
{
    static readonly IReadOnlyList<TutorialStepType> _inOrder =
    [
        TutorialStepType.KarmaShopReturn,
        TutorialStepType.CampWakeUp,
        TutorialStepType.HeroPickUp,
        TutorialStepType.AstraContentUnlock,
    ];

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Call it when the hero goes from Hazel into the lobby, where the next lessons wait for him.</summary>
    public void Expect()
    {
        NewThings news = Play.Arrival.News;
        lessons.PendingCampWakeUp = news.MayOpen && Save.IsDeathTutorialDone && !Save.IsCampWakeUpTutorialDone;
        lessons.PendingHeroPickUp = news.MayOpen && !Save.IsHeroPickUpTutorialDone;
        // The lesson on Astra waits until the player can pay for a first star.
        lessons.PendingAstraContentUnlock =
            news.MayShowSeeds
            && Save.IsHeroPickUpTutorialDone
            && !Save.IsAstraContentUnlockTutorialDone
            && AstraManager.CanPayFirstStar;
    }

    /// <summary>Chooses the lesson for the lobby, and takes it off the list of those that wait.</summary>
    public TutorialStepType Take()
    {
        if (!Save.IsCampBonfireInteractCompleted)
            return TutorialStepType.CampArrival;
        NewThings news = Play.Arrival.News;
        bool isAwake = Save.IsCampWakeUpTutorialDone,
            isReadyForSeeds = isAwake && Save.IsHeroPickUpTutorialDone && news.MayShowSeeds;
        // The lesson on star seeds may also follow the result of the run that has just explained them.
        if (!news.MayOpen && !isReadyForSeeds)
            return TutorialStepType.None;
        if (!isAwake && (lessons.State.TryTake(TutorialStepType.CampWakeUp) || Save.IsDeathTutorialDone))
            return TutorialStepType.CampWakeUp;
        if (isAwake && TryTakeHero())
            return TutorialStepType.HeroPickUp;
        bool waitsForSeeds = Save.IsHeroPickUpTutorialDone && !Save.IsAstraContentUnlockTutorialDone;
        return waitsForSeeds && lessons.State.TryTake(TutorialStepType.AstraContentUnlock)
            ? TutorialStepType.AstraContentUnlock
            : TutorialStepType.None;
    }

    /// <summary>
    /// How many more runs the player has to begin before he comes home to a lesson that he hasn't had yet; 0 when he is
    /// on his way to it already.
    /// </summary>
    public int RunsUntil(TutorialStepType lesson)
    {
        TutorialStepType next = _inOrder.First(IsAhead);
        int before = _inOrder.TakeWhile(step => step != lesson).Count(IsAhead);
        // A hero who is in a run, or still on his way from one, has his next lesson ahead of him.
        bool isNextAhead =
            Play.CurrentState == GameManager.GameState.InRun
            || lessons.CurrentStep == next
            || Play.CurrentRoom is { Type: RoomType.KarmaShop }
                && (next == TutorialStepType.KarmaShopReturn || Play.Arrival.News.MayOpen);
        return isNextAhead ? before : before + 1;

        bool IsAhead(TutorialStepType step) => !lessons.Steps[step].WasTaught;
    }

    /// <summary>
    /// Takes the lesson on summoning heroes. False when the player has had it, or doesn't need it because he already
    /// owns the hero that it gives.
    /// </summary>
    bool TryTakeHero()
    {
        if (HeroTour.IsOwned)
            Play.LessonRecords.FinishHeroes();
        if (Save.IsHeroPickUpTutorialDone)
            return false;
        lessons.PendingHeroPickUp = false;
        return true;
    }
}
