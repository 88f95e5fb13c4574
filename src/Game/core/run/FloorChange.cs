using Audio.SFX;
using Engine;
using OutGame.Boot;

/// <summary>
/// The way from one floor to the next: out of the old room, under a cover into the new one, and on. Only one is on its
/// way at a time.
/// </summary>
public sealed class FloorChange(GameManager game)
{
    const float HoldSeconds = 0.8f;

    /// <summary>From the save of the next floor until the hero stands there.</summary>
    bool _isUnderWay;

    /// <summary>The hero is between two floors, and what he has won is saved.</summary>
    public bool IsUnderWay => _isUnderWay && game.onTransition;

    /// <summary>With the scene that the floors lie in.</summary>
    public void Forget() => _isUnderWay = false;

    /// <summary>Behind the last floor lies the end of the stage.</summary>
    public void Begin()
    {
        // Before the first room there is no next one.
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
        // A room that is missing is no victory.
        if (!hasRooms || stage.GetRoom(next) is not { } room)
            game.RoomFailure.Abort(floor, next, null, "next_room_missing");
        else if (room.instantiatedRoom is not { IsAlive: true } && !stage.InstantiateFromSaveOrRandom(room))
            game.RoomFailure.Abort(floor, next, room, "next_room_instantiate_failed");
        else
            Leave(room);
    }

    /// <summary>Out of the room in play. The other one must stand.</summary>
    /// <param name="waitsForServer">
    /// For developers' jumps: until it answers, however long that takes, instead of a second.
    /// </param>
    public void Leave(Room room, bool waitsForServer = false)
    {
        int next = room.floor;
        game.onTransition = true;
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Sfx.Play(SfxId.World_FloorTransition);
        // The rooms are gone when another scene was loaded under the cover.
        SceneObject? scene = game.Game.Scenes.Active;
        // Nothing of the run changes before the server has answered, or could have.
        FloorCheck? check = FloorCheck.IsNeeded(game) ? new(game, next, waitsForServer) : null;
        if (check is null)
            MoveOn(next);
        TransitionCanvasManager.Behind(
            () => Here(Build),
            HoldSeconds,
            () => Here(() => Arrive(room)),
            underCover: check is null ? null : check.Co_Wait
        );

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

        void Here(Action then)
        {
            if (game.Game.Scenes.Active == scene)
                then();
        }
    }

    /// <summary>Whichever way the hero leaves it.</summary>
    internal void RecordFloorCleared()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            game.CurrentState != GameManager.GameState.InRun
            || game.Jumps.Run.IsUnderWay
            || save.CurrentGameMode is not (GameModeType.Normal or GameModeType.Classic)
        )
            return;
        save.BestFloors.RecordRun();
        save.SaveAccountSoon();
    }

    /// <summary>Changes the rooms, where nobody sees it.</summary>
    public void Switch(Room room)
    {
        try
        {
            if (room.instantiatedRoom is { IsAlive: true } built)
                game.EnterRoom(built.Need<RoomController>());
        }
        finally
        {
            // Also after a room that throws when it is entered, since the run can't go on there.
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
        RecordChallengeFloorReached(save, stage);
        save.Copies.Want();
        save.SaveRuntimeCheckpointAtGateway(immediate: isTold);
        _isUnderWay = true;
        game.Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint("checkpoint"));
    }

    void Arrive(Room room)
    {
        // The game has to begin anew before it goes on.
        if (ServerNotices.Instance.IsShown)
            return;
        _isUnderWay = false;
        // There is no next floor, and the hero is on his way home.
        if (game.RoomFailure.IsUnderWay)
            return;
        game.onTransition = false;
        game.BroadcastRoomStart(room);
    }

    static void RecordChallengeFloorReached(SaveLoadDataManager save, StageManager stage)
    {
        if (
            save.CurrentGameMode == GameModeType.Classic
            && !ChallengeChapterRuntime.IsAdditionalChapter(save.Progress.classicRun)
        )
            save.BestFloors.RecordChallenge(save.Progress.selectedEventModeLevel, stage.GetDisplayedCurrentFloor());
    }
}
