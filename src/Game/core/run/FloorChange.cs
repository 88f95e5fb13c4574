using Audio.SFX;
using Engine;
using OutGame.Boot;

/// <summary>
/// Leads the hero from one floor to the next: out of the old room, and under a cover into the new one.
/// </summary>
public sealed class FloorChange(GameManager game)
{
    const float HoldSeconds = 0.8f;

    /// <summary>The way to the floor that was saved last.</summary>
    Passage? _way;

    /// <summary>The hero is between two floors, and what he has won is saved.</summary>
    public bool IsUnderWay => _way is { IsUnderWay: true };

    /// <summary>Leads to the next floor, or to the end of the stage after the last one.</summary>
    public void Begin()
    {
        // Without a room in play there is no next one.
        if (game.onTransition || game.CurrentRoom is null)
            return;
        StageManager stage = StageManager.Instance;
        if (game is { CurrentState: GameManager.GameState.Camp, CurrentRoom.Type: RoomType.KarmaShop })
        {
            game.ProceedCampToLobby();
            return;
        }
        int floor = SaveLoadDataManager.Instance.CurrentFloorInStage;
        int next = floor + 1;
        bool hasRooms = stage.CurrentStageData is { roomSequence.Count: > 0 };
        if (stage.IsInCampMode || hasRooms && stage.IsLastFloor(floor))
        {
            game.OnStageClear();
            return;
        }
        // If the next room is missing, the run has failed. It must not count as won.
        if (!hasRooms || stage.GetRoom(next) is not { } room)
            game.RoomFailure.Abort(floor, next, null, "next_room_missing");
        else if (room.instantiatedRoom is not { IsAlive: true } && !stage.InstantiateFromSaveOrRandom(room))
            game.RoomFailure.Abort(floor, next, room, "next_room_instantiate_failed");
        else
            Leave(room);
    }

    /// <summary>Leaves the room in play for this one, which must have been built.</summary>
    /// <param name="waitsForServer">
    /// Waits until the server answers, however long that takes, instead of only a second. Developers' jumps need that.
    /// </param>
    public void Leave(Room room, bool waitsForServer = false)
    {
        int next = room.floor;
        FloorCheck? check = FloorCheck.IsNeeded(game) ? new(game, next, waitsForServer) : null;
        Passage.Lead(
            game,
            Build,
            HoldSeconds,
            () => game.BroadcastRoomStart(room),
            underCover: check is null ? null : check.Co_Wait
        );
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Sfx.Play(SfxId.World_FloorTransition);
        // If the server has to be asked, the run moves on only under the cover, once it has answered or had time to.
        if (check is null)
            MoveOn(next);

        void Build()
        {
            if (check is { IsOver: true })
            {
                game.RoomFailure.LeaveEnded();
                return;
            }
            if (check is not null)
                MoveOn(next, isTold: true);
            Switch(room);
        }
    }

    /// <summary>Called whenever the hero leaves a floor that he has won, also through the golden elevator.</summary>
    internal void RecordFloorCleared()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            game.CurrentState != GameManager.GameState.InRun
            || !game.Counts
            || save.CurrentGameMode != GameModeType.Normal && game.Mode is not { RecordsFloors: true }
        )
            return;
        save.BestFloors.RecordRun();
        save.SaveAccountSoon();
    }

    /// <summary>Changes the rooms. Called under a cover.</summary>
    public void Switch(Room room)
    {
        try
        {
            if (room.instantiatedRoom is { IsAlive: true } built)
                game.EnterRoom(built.Need<RoomController>());
        }
        finally
        {
            // Also when entering the room throws, since the run can't go on there.
            if (game.CurrentRoom?.roomData != room)
                game.RoomFailure.Abort(room.floor - 1, room.floor, room, "next_room_missing");
        }
    }

    /// <summary>From here on the hero is on the next floor, also after a restart.</summary>
    /// <param name="isTold">The server has been asked, and may know it already.</param>
    void MoveOn(int next, bool isTold = false)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stage = StageManager.Instance;
        ProgressSave progress = save.Progress;
        int left = progress.currentFloorInStage;
        // This counts the floor that was won, so it comes before the counter moves.
        if (!progress.inSecretRoom)
            RecordFloorCleared();
        Log.Info(
            $"[SecretRoom] MoveToNextFloorLocal. leavingSecret={progress.inSecretRoom}, fromFloor={left}, "
                + $"toFloor={next}"
        );
        progress.inSecretRoom = false;
        progress.secretRoomType = RoomType.Empty;
        progress.currentFloorInStage = next;
        KarmaManager.Instance.AdvanceNegativeKarmaFloor(left, next);
        stage.SyncFromProgress();
        if (RunSessionReportBuffer.HasAnyActive)
            RunSessionReportBuffer.SetProgressMirrorAndPersist(progress.currentStageIndex, next);
        game.Mode?.FloorReached();
        save.Copies.Want();
        save.SaveRuntimeCheckpointAtGateway(immediate: isTold);
        _way = game.Passage;
        game.Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint("checkpoint"));
    }
}
