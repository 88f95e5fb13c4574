using System.Runtime;

/// <summary>Out of the room in play and into another one.</summary>
public sealed class RoomChange(GameManager game)
{
    /// <summary>With the hero, who begins at its place.</summary>
    public void Enter(RoomController next)
    {
        LeaveFor(next);
        if (game.ActivePlayer is { } hero)
            game.RelocatePlayer(hero, StartOf(next, game.currentPlayerType));
        ComeInto(next);
    }

    /// <summary>The old room is switched off, and the cells of the new one can be stood on.</summary>
    public void LeaveFor(RoomController next)
    {
        if (game.CurrentRoom is { IsAlive: true } left && left != next)
        {
            left.DeactivateRoom();
            TellExit(left);
            left.Object.IsOn = false;
            game.SecretRooms.Leave(left.roomData);
            SlimeTrap.ReleaseAllActivePooledInstances();
        }
        GridRepository.Instance.SetActiveContext(next.roomData.GridContext);
        next.Object.IsOn = true;
    }

    /// <summary>Whatever is played ends here, with nobody left in it and nothing left to answer.</summary>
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

    /// <summary>With the hero in it.</summary>
    public void ComeInto(RoomController room)
    {
        room.ActivateRoom();
        CameraController.Instance.PrepareFollowTargetImmediate(game.ActivePlayer?.Object);
        if (game.ActivePlayer is { } hero)
            room.roomLight2D?.Need<RoomLook>().Welcome(hero.Object);
        game.CurrentRoom = room;
        room.NotifyRoomEntrySyncListeners();
        EventManager.TellEach(EventManager.Instance.OnRoomEnter, room.roomData);
        game.SecretRooms.PrepareNext(room.roomData);
        TidyUp();
    }

    /// <summary>Where a hero begins; a room that says nothing has him in its middle.</summary>
    public static CharacterSpawnData StartOf(RoomController room, PlayerType hero) =>
        room.GetPlayerSpawnData(0) ?? new((int)hero, new(room.roomData.centerPos.x, room.roomData.centerPos.y, 0), "");

    /// <summary>Whoever went through a portal has left already.</summary>
    void TellExit(RoomController left)
    {
        if (game.CurrentRoomPhase != GameManager.RoomPhase.None)
            game.BroadcastRoomExit(left.roomData);
    }

    /// <summary>
    /// A new stage is half a million objects, and the memory is sorted soon after. Behind the cover nobody notices; in
    /// a fight it would take three pictures. Only what has lasted twice is left alone from then on.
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
