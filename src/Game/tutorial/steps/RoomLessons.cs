using System.Collections;
using Engine;

/// <summary>
/// Chooses what the player is taught when a room begins: a lesson on the floors that teach and in the camp, or a guide
/// elsewhere. A floor begins at most one lesson in each visit.
/// </summary>
public sealed class RoomLessons(TutorialManager lessons)
{
    /// <summary>The floor of the lessons that has the first altars.</summary>
    const int FirstAltar = 1;

    /// <summary>The floors that have begun their lesson in this visit.</summary>
    readonly HashSet<int> _handled = [];

    /// <summary>Waits with the lesson of a room until the player can see that room.</summary>
    Routine? _waiting;

    /// <summary>The last room of the lessons, while a step waits for its end.</summary>
    RoomController? _watched;

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static bool IsOpeningAhead =>
        TransitionCanvasManager.Instance.IsFirstRunOpeningPlaying
        || TransitionCanvasManager.Instance.IsFirstRunOpeningPending;

    /// <summary>Whether the player still has to decide if he continues an interrupted run.</summary>
    static bool IsRunWaiting => Save.Continues.IsNormalWaiting;
    static bool MustWait => IsOpeningAhead || IsRunWaiting || Play.onTransition;

    public void Forget()
    {
        _waiting?.Stop();
        _handled.Clear();
        StopWatching();
    }

    /// <summary>Handles the room in which the hero already is, if the lessons were switched off for a while.</summary>
    internal void HandleCurrentRoom()
    {
        if (Play.CurrentRoom is { } room && Play.CurrentRoomPhase is not GameManager.RoomPhase.None)
            Handle(room.roomData);
    }

    internal void Handle(Room room)
    {
        // The start of a room may be told more than once while it waits.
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
        // The hero begins at the bottom again, and may have the lessons again.
        if (floor == 0)
            _handled.Clear();
        if (!_handled.Contains(floor))
            Choose(floor, room);
    }

    void Choose(int floor, Room room)
    {
        SceneObject? hero = Play.ActivePlayer?.Object;
        if (Save.CurrentStage == StageType.Camp && floor == CampHub.Lobby)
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
        if (floor > 0)
        {
            FixedCanvasManager hud = FixedCanvasManager.Instance;
            hud.RestoreAllAlpha();
            if (floor == FirstAltar && !lessons.IsStepCompleted(TutorialStepType.Bless))
                hud.HideBeforeFirstBlessing();
        }
        TutorialStepType step = lessons.floorStartTutorials.ElementAtOrDefault(floor);
        // The camp begins these itself, whatever the list says.
        if (step is TutorialStepType.CampArrival or TutorialStepType.CampBonfireInteract)
            return;
        if (step != TutorialStepType.Floor6Arrival)
            Start(step, hero, floor);
        RoomController played = Play.CurrentRoom!; // It has just begun.
        if (step == TutorialStepType.None && BlessingAltarController.FindUnused(played) is not null)
            lessons.ShowMilestone(TutorialMilestoneType.GoToAlter);
        if (room.roomType != RoomType.Tutorial6)
            return;
        Start(TutorialStepType.Floor6Arrival, hero, floor);
        if (!lessons.IsStepCompleted(TutorialStepType.Floor6Clear))
            Watch(played);
    }

    void Start(TutorialStepType step, SceneObject? hero, int floor)
    {
        if (hero is not null && !lessons.IsStepCompleted(step) && lessons.StartTutorialSequence(step, hero))
            _handled.Add(floor);
    }

    /// <summary>Chooses the lesson for the lobby of the camp, and takes it off the list of those that wait.</summary>
    TutorialStepType TakeForLobby()
    {
        if (!Save.IsCampBonfireInteractCompleted)
            return TutorialStepType.CampArrival;
        NewThings news = Play.Arrival.News;
        bool isAwake = Save.IsCampWakeUpTutorialDone,
            isReadyForSeeds = isAwake && Save.IsHeroPickUpTutorialDone && news.MayShowSeeds;
        // A newcomer gets only one new thing in each arrival. The lesson on star seeds may also follow the result of
        // the run that has just explained them.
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

    void Watch(RoomController room)
    {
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
