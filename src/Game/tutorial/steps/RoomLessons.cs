using System.Collections;
using Engine;

/// <summary>
/// Begins a lesson together with a room, on the floors that teach and in the camp, and a guide elsewhere. A floor
/// begins at most one lesson in each visit.
/// </summary>
public sealed class RoomLessons(TutorialManager lessons)
{
    const int CampLobby = 1,
        FirstAltar = 1;

    readonly HashSet<int> _handled = [];

    /// <summary>The room that waits until the player can see it.</summary>
    Routine? _waiting;
    RoomController? _watched;

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static bool IsOpeningAhead =>
        TransitionCanvasManager.Instance.IsFirstRunOpeningPlaying
        || TransitionCanvasManager.Instance.IsFirstRunOpeningPending;

    /// <summary>The player must first say whether he goes on with a run that he has left.</summary>
    static bool IsRunWaiting => Save.Continues.IsNormalWaiting;
    static bool MustWait => IsOpeningAhead || IsRunWaiting || Play.onTransition;

    public void Forget()
    {
        _waiting?.Stop();
        _handled.Clear();
        StopWatching();
    }

    /// <summary>Begins with the room that is played already, if there is one.</summary>
    internal void HandleCurrentRoom()
    {
        if (Play.CurrentRoom is { } room && Play.CurrentRoomPhase is not GameManager.RoomPhase.None)
            Handle(room.roomData);
    }

    internal void Handle(Room room)
    {
        // Only once for each room, however often it is told meanwhile.
        _waiting?.Stop();
        if (MustWait)
            _waiting = lessons.Run(Co_HandleLater(room));
        else
            TryBegin(room);
    }

    IEnumerator Co_HandleLater(Room room)
    {
        while (MustWait)
            yield return null;
        // The hero may have left the room meanwhile.
        if (Play.CurrentRoom?.roomData == room)
            TryBegin(room);
    }

    void TryBegin(Room room)
    {
        if (!Save.IsInitialized)
            return;
        int floor = room.floor;
        // A new visit knows nothing of the one before.
        if (floor == 0)
            _handled.Clear();
        if (!_handled.Contains(floor))
            Choose(floor, room);
    }

    void Choose(int floor, Room room)
    {
        SceneObject? hero = Play.ActivePlayer?.Object;
        if (Save.CurrentStage == StageType.Camp && floor == CampLobby)
        {
            if (TakeForLobby() is not TutorialStepType.None and var ofLobby)
            {
                lessons.StartTutorialSequence(ofLobby, hero);
                _handled.Add(floor);
                return;
            }
            CampGoals.Resume();
        }
        lessons.IsTutorialActive = TutorialManager.IsTutorialStage;
        if (lessons.IsTutorialActive)
            Teach(floor, room, hero);
        else
            lessons.Guides.Offer(floor, hero);
    }

    void Teach(int floor, Room room, SceneObject? hero)
    {
        // Some parts of the HUD wait for their lesson.
        if (floor > 0 && FixedCanvasManager.InstanceOrNone is { } hud)
        {
            hud.RestoreAllAlpha();
            if (floor == FirstAltar && !lessons.IsStepCompleted(TutorialStepType.Bless))
                hud.HideBeforeFirstBlessing();
        }
        TutorialStepType step = lessons.floorStartTutorials.ElementAtOrDefault(floor);
        if (step is TutorialStepType.CampArrival or TutorialStepType.CampBonfireInteract)
            return;
        if (step != TutorialStepType.Floor6Arrival)
            Start(step, hero, floor);
        if (
            step == TutorialStepType.None
            && Play.CurrentRoom is { } played
            && BlessingAltarController.FindUnused(played) is not null
        )
            lessons.ShowMilestone(TutorialMilestoneType.GoToAlter);
        if (room.roomType != RoomType.Tutorial6)
            return;
        Start(TutorialStepType.Floor6Arrival, hero, floor);
        if (!lessons.IsStepCompleted(TutorialStepType.Floor6Clear))
            Watch(Play.CurrentRoom);
    }

    void Start(TutorialStepType step, SceneObject? hero, int floor)
    {
        if (hero is not null && !lessons.IsStepCompleted(step) && lessons.StartTutorialSequence(step, hero))
            _handled.Add(floor);
    }

    /// <summary>Takes the lesson that waits for the hero at the fire, so that it waits no longer.</summary>
    TutorialStepType TakeForLobby()
    {
        if (!Save.IsCampBonfireInteractCompleted)
            return TutorialStepType.CampArrival;
        NewThings news = Play.Arrival.News;
        bool isAwake = Save.IsCampWakeUpTutorialDone,
            isReadyForSeeds = isAwake && Save.IsHeroPickUpTutorialDone && news.MayShowUseOf(ItemIDType.StarSeed);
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
    /// Takes the first summon of a hero. False when it was taught: a player who has that hero already needs no lesson.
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

    void Watch(RoomController? room)
    {
        if (room is null || room == _watched)
            return;
        StopWatching();
        _watched = room;
        room.onRoomCleared += LastFloorCleared;
    }

    internal void StopWatching()
    {
        if (_watched is { } room)
            room.onRoomCleared -= LastFloorCleared;
        _watched = null;
    }

    void LastFloorCleared()
    {
        StopWatching();
        if (lessons.IsTutorialActive && !lessons.IsStepCompleted(TutorialStepType.Floor6Clear))
            lessons.StartTutorialSequence(TutorialStepType.Floor6Clear, Play.ActivePlayer?.Object);
    }
}
