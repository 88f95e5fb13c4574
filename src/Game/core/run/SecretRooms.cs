using Engine;

/// <summary>
/// The rooms beside the floors. A golden elevator leads into the one that waits, and its way out to the floor after the
/// one that the hero came from.
/// </summary>
public sealed class SecretRooms(GameManager game)
{
    const float HoldSeconds = 0.8f,
        FadeSeconds = 0.3f;

    /// <summary>The hero has been in the room that waited, so the next one must be new.</summary>
    bool _needsAnother;

    public void EnterPrepared()
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (StageManager.Instance.SideRooms.Prepare(forceRegenerate: false))
            Enter(progress.preparedSecretRoomType, progress.preparedSecretRoomEncounterId, isPrepared: true);
        else
            Refuse("no prepared room exists");
    }

    /// <summary>Into a room of any kind, at once. The one that waited goes.</summary>
    public void Enter(RoomType type)
    {
        int encounter = Math.Max(0, SaveLoadDataManager.Instance.Progress.secretRoomVisitId) + 1;
        if (!game.onTransition && StageManager.Instance.SideRooms.Refresh(type, encounter))
            Enter(type, encounter, isPrepared: false);
        else
            Refuse($"{type} can't be entered now");
    }

    /// <summary>Under the cover, when the hero has left that room.</summary>
    public void Leave(Room room)
    {
        if (!room.IsBesideFloors)
            return;
        StageManager.Instance.SideRooms.TearDown(clearProgress: false);
        _needsAnother = true;
        Log.Info($"[SecretRoom] Teardown secret room on exit. type={room.roomType}");
    }

    /// <summary>Builds the next one while nothing can be seen yet, since that takes longer than a picture.</summary>
    public void PrepareNext(Room room)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            room.IsBesideFloors
            || game.IsCharacterPracticeActive
            || game.CurrentState != GameManager.GameState.InRun
            || save.CurrentGameMode != GameModeType.Normal
            || save.Progress.inSecretRoom
        )
            return;
        bool needsAnother = _needsAnother;
        _needsAnother = false;
        if (StageManager.Instance.SideRooms.Prepare(needsAnother))
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    void Enter(RoomType type, int encounter, bool isPrepared)
    {
        if (game.onTransition || Find(type) is null)
        {
            Refuse(game.onTransition ? "a transition is in progress" : $"{type} has no instance");
            return;
        }
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // The way here opens once the floor is won.
        if (isPrepared)
            game.Floors.RecordFloorCleared();
        ProgressSave progress = save.Progress;
        int lastVisit = progress.secretRoomVisitId;
        GoInside(progress, type, encounter);
        if (isPrepared)
            EmptyRun.ForgetWaitingRoom(progress);
        game.onTransition = true;
        // A game that is closed from here on goes on in the secret room.
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        bool isInside = false;
        TransitionCanvasManager.Behind(ComeIn, HoldSeconds, Arrive);

        void ComeIn()
        {
            if (Find(type) is { } room)
            {
                try
                {
                    game.EnterRoom(room);
                }
                finally
                {
                    // Also after a room that throws when it is entered: the floor is switched off by then.
                    isInside = game.CurrentRoom == room;
                    if (!isInside)
                        game.RoomFailure.Abort(
                            progress.currentFloorInStage,
                            progress.currentFloorInStage,
                            room.roomData,
                            "secret_room_enter_failed"
                        );
                }
                return;
            }
            if (isPrepared)
            {
                progress.preparedSecretRoomType = type;
                progress.preparedSecretRoomEncounterId = encounter;
            }
            StayOutside(save, lastVisit);
            Refuse($"{type} has gone");
        }

        void Arrive()
        {
            if (game.RoomFailure.IsUnderWay)
                return;
            game.onTransition = false;
            if (isInside && game.CurrentRoom is { } room)
                game.BroadcastRoomStart(room.roomData);
        }
    }

    static void GoInside(ProgressSave progress, RoomType type, int encounter)
    {
        progress.secretRoomVisitId = encounter;
        progress.inSecretRoom = true;
        progress.secretRoomType = type;
        Log.Info(
            $"[SecretRoom] Marked secret room state. baseFloor={progress.currentFloorInStage}, secretType={type}, "
                + $"visitId={encounter}"
        );
    }

    static void StayOutside(SaveLoadDataManager save, int lastVisit)
    {
        ProgressSave progress = save.Progress;
        progress.secretRoomVisitId = lastVisit;
        progress.inSecretRoom = false;
        progress.secretRoomType = RoomType.Empty;
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    static RoomController? Find(RoomType type) =>
        StageManager.Instance.GetSecretRoom(type)?.instantiatedRoom is { IsAlive: true } built
            ? built.Get<RoomController>()
            : null;

    /// <summary>The elevator has taken the hero out of sight.</summary>
    void Refuse(string reason)
    {
        Log.Warning($"[SecretRoom] Entry refused: {reason}");
        game.ActivePlayer?.FadeIn(FadeSeconds);
    }
}
