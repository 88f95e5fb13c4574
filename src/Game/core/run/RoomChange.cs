using System.Runtime;
using Engine;

/// <summary>Leads out of the room in play and into another one.</summary>
public sealed class RoomChange(GameManager game)
{
    /// <summary>Takes the hero along, to the place where heroes enter that room.</summary>
    public void Enter(RoomController next)
    {
        LeaveFor(next);
        // Only between floors: a run that goes on finds the same room behind the elevator.
        if (!next.roomData.IsBesideFloors)
            StageManager.Instance.SideRooms.InviteZeriz();
        if (game.ActivePlayer is { } hero)
            game.RelocatePlayer(hero, StartOf(next, game.currentPlayerType));
        ComeInto(next);
    }

    /// <summary>Switches the old room off and the new one on, so that the hero can be put onto its cells.</summary>
    public void LeaveFor(RoomController next)
    {
        if (game.CurrentRoom is { IsAlive: true } left && left != next)
        {
            ItemFlight.FinishAll();
            left.DeactivateRoom();
            TellExit(left);
            left.Object.IsOn = false;
            game.SecretRooms.Leave(left.roomData);
            SlimeTrap.ReleaseAllActivePooledInstances();
        }
        GridRepository.Instance.SetActiveContext(next.roomData.GridContext);
        next.Object.IsOn = true;
    }

    /// <summary>Ends whatever is played: closes all popups, leaves the room and takes the hero away.</summary>
    public void LeaveStage()
    {
        KarmaManager.Instance.ClearDeferredKarmaCardChoiceQueueForHubEntry();
        UIManager.Instance.ForceCloseAll();
        if (game.CurrentRoom is { IsAlive: true } room)
        {
            TellExit(room);
            room.DeactivateRoom();
        }
        game.ForgetRoom();
        game.DespawnAllPlayers();
        SlimeTrap.ReleaseAllActivePooledInstances();
    }

    /// <summary>Makes this the room in play. The hero must stand in it already.</summary>
    public void ComeInto(RoomController room)
    {
        room.ActivateRoom();
        SceneObject? hero = game.ActivePlayer?.Object;
        // The scene may be on its way out, and its camera gone.
        CameraController.InstanceOrNone?.PrepareFollowTargetImmediate(hero);
        if (hero is not null)
            room.roomLight2D?.Need<RoomLook>().Welcome(hero);
        game.CurrentRoom = room;
        room.NotifyRoomEntrySyncListeners();
        EventManager.TellEach(EventManager.Instance.OnRoomEnter, room.roomData);
        game.SecretRooms.PrepareNext(room.roomData);
        TidyUp();
    }

    /// <summary>Where heroes enter the room: in its middle, unless it names a place.</summary>
    public static CharacterSpawnData StartOf(RoomController room, PlayerType hero) =>
        room.GetPlayerSpawnData(0) ?? new((int)hero, new(room.roomData.centerPos.x, room.roomData.centerPos.y, 0), "");

    /// <summary>Does nothing when the hero went through a portal, since that has told of the exit before.</summary>
    void TellExit(RoomController left)
    {
        if (game.CurrentRoomPhase != GameManager.RoomPhase.None)
            game.BroadcastRoomExit(left.roomData);
    }

    /// <summary>
    /// Collects garbage while a cover hides the pause. A new stage makes half a million objects, and to collect them in
    /// the middle of a fight would cost three pictures. It takes two collections until objects count as old and are
    /// left alone.
    /// </summary>
    static void TidyUp()
    {
        // Where many games share the memory, each would stop all others. And before the program's first picture there
        // is nothing to tidy.
        if (GCSettings.IsServerGC || GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            return;
        for (int times = 0; times < 2; times++)
            GC.Collect(1);
    }
}
