using Engine;

/// <summary>
/// Leads the hero into the rooms beside the floors. One of them is always prepared and waits behind a golden elevator;
/// its exit leads to the floor after the one that the hero came from.
/// </summary>
public sealed class SecretRooms(GameManager game)
{
    const float HoldSeconds = 0.8f,
        FadeSeconds = 0.3f;

    /// <summary>The hero has been in the prepared room, so another one must be built.</summary>
    bool _needsAnother;

    public void EnterPrepared()
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (!game.onTransition && StageManager.Instance.SideRooms.Prepare(forceRegenerate: false))
            Enter(progress.preparedSecretRoomType, progress.preparedSecretRoomEncounterId, isPrepared: true);
        else
            Refuse("the prepared room can't be entered now");
    }

    /// <summary>Enters a room of the given kind at once. It takes the place of the prepared one.</summary>
    public void Enter(RoomType type)
    {
        int encounter = Math.Max(0, SaveLoadDataManager.Instance.Progress.secretRoomVisitId) + 1;
        if (!game.onTransition && StageManager.Instance.SideRooms.Refresh(type, encounter))
            Enter(type, encounter, isPrepared: false);
        else
            Refuse($"{type} can't be entered now");
    }

    /// <summary>Called under the cover, when the hero has left that room.</summary>
    public void Leave(Room room)
    {
        if (!room.IsBesideFloors)
            return;
        StageManager.Instance.SideRooms.TearDown(clearProgress: false);
        _needsAnother = true;
        Log.Info($"[SecretRoom] Teardown secret room on exit. type={room.roomType}");
    }

    /// <summary>
    /// Builds the next secret room while a cover still hides the room that the hero enters. That takes so long that the
    /// picture would stand still.
    /// </summary>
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

    /// <summary>Sets out for a room that was built just now, or long before.</summary>
    void Enter(RoomType type, int encounter, bool isPrepared)
    {
        // The elevator opens only when the floor is won.
        if (isPrepared)
            game.Floors.RecordFloorCleared();
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        var visit = new Visit(type, encounter, isPrepared, LastEncounter: progress.secretRoomVisitId);
        NoteInside(progress, visit);
        Passage.Lead(game, () => ComeIn(progress, visit), HoldSeconds, () => Arrive(type));
        // A game that is closed from here on goes on in the secret room.
        SaveLoadDataManager.Instance.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    void ComeIn(ProgressSave progress, Visit visit)
    {
        if (Find(visit.Type) is not { } room)
        {
            NoteOutside(progress, visit);
            SaveLoadDataManager.Instance.SaveRuntimeCheckpointAtGateway(immediate: true);
            Refuse($"{visit.Type} has gone");
            return;
        }
        try
        {
            game.EnterRoom(room);
        }
        finally
        {
            // Also when entering it throws: by then the floor is switched off, so the run can't go on there.
            if (game.CurrentRoom != room)
                game.RoomFailure.Abort(
                    progress.currentFloorInStage,
                    progress.currentFloorInStage,
                    room.roomData,
                    "secret_room_enter_failed"
                );
        }
    }

    void Arrive(RoomType type)
    {
        // If the room has gone meanwhile, the hero is still on his floor, which has begun long ago.
        if (Find(type) is { } room && room == game.CurrentRoom)
            game.BroadcastRoomStart(room.roomData);
    }

    static void NoteInside(ProgressSave progress, Visit visit)
    {
        progress.secretRoomVisitId = visit.Encounter;
        progress.inSecretRoom = true;
        progress.secretRoomType = visit.Type;
        if (visit.IsPrepared)
            EmptyRun.ForgetWaitingRoom(progress);
        Log.Info(
            $"[SecretRoom] Marked secret room state. baseFloor={progress.currentFloorInStage}, "
                + $"secretType={visit.Type}, visitId={visit.Encounter}"
        );
    }

    /// <summary>Takes back what <see cref="NoteInside"/> has written.</summary>
    static void NoteOutside(ProgressSave progress, Visit visit)
    {
        progress.secretRoomVisitId = visit.LastEncounter;
        progress.inSecretRoom = false;
        progress.secretRoomType = RoomType.Empty;
        if (!visit.IsPrepared)
            return;
        progress.preparedSecretRoomType = visit.Type;
        progress.preparedSecretRoomEncounterId = visit.Encounter;
    }

    static RoomController? Find(RoomType type) =>
        StageManager.Instance.GetSecretRoom(type)?.instantiatedRoom is { IsAlive: true } built
            ? built.Get<RoomController>()
            : null;

    /// <summary>Shows the hero again, since he has faded out in the elevator.</summary>
    void Refuse(string reason)
    {
        Log.Warning($"[SecretRoom] Entry refused: {reason}");
        game.ActivePlayer?.FadeIn(FadeSeconds);
    }

    /// <param name="Encounter">The number of the room, counted through the run.</param>
    /// <param name="IsPrepared">It waited behind the elevator.</param>
    /// <param name="LastEncounter">The number of the secret room that the hero was in before.</param>
    readonly record struct Visit(RoomType Type, int Encounter, bool IsPrepared, int LastEncounter);
}
