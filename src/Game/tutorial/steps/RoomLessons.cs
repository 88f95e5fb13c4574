using System.Collections;
using Engine;

/// <summary>
/// Chooses what the player is taught when a room begins: a lesson on the floors that teach and in the camp, or a guide
/// elsewhere. A floor begins at most one lesson in each visit.
/// </summary>
public sealed class RoomLessons(TutorialManager lessons)
{
    /// <summary>The floors that have begun their lesson in this visit.</summary>
    readonly HashSet<int> _handled = [];

    /// <summary>Waits with the lesson of a room until the player can see that room.</summary>
    Routine? _waiting;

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
        // Nothing that a practice has forbidden counts in the next room. A lesson that runs goes on there.
        if (lessons.CurrentStep == TutorialStepType.None)
            TutorialManager.ClearAllPlayerInputRestrictions();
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
        StopWatching();
        SceneObject? hero = Play.ActivePlayer?.Object;
        if (Save.CurrentStage == StageType.Camp && floor == CampHub.Lobby)
        {
            if (lessons.Homecomings.Take() is not TutorialStepType.None and var ofLobby)
            {
                lessons.StartTutorialSequence(ofLobby, hero);
                _handled.Add(floor);
                return;
            }
            CampGoals.Resume();
        }
        lessons.IsTutorialActive = TutorialManager.IsTutorialStage;
        if (lessons.IsTutorialActive)
            Teach(floor, room);
        else
            lessons.Guides.Offer(floor, hero);
    }

    void Teach(int floor, Room room)
    {
        // Some parts of the HUD wait for their lesson.
        if (room.roomType != RoomType.Tutorial1)
        {
            FixedCanvasManager hud = FixedCanvasManager.Instance;
            hud.RestoreAllAlpha();
            if (room.roomType == RoomType.Tutorial2 && !lessons.IsStepCompleted(TutorialStepType.Bless))
                hud.HideBeforeFirstBlessing();
        }
        EventManager.Instance.OnRoomCleared += Cleared;
        if (lessons.TryBegin(new() { withRoom = room.roomType }))
            _handled.Add(floor);
        else if (Play.CurrentRoom is { } played && BlessingAltarController.FindUnused(played) is not null)
            lessons.ShowMilestone(TutorialMilestoneType.GoToAlter);
    }

    internal void StopWatching() => EventManager.Instance.OnRoomCleared -= Cleared;

    /// <summary>The fight on a taught floor is won, and a lesson may follow.</summary>
    void Cleared(RoomController room)
    {
        StopWatching();
        lessons.TryBegin(new() { afterRoom = room.Type });
    }
}
