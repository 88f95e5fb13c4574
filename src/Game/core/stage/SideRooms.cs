using Engine;

/// <summary>
/// The rooms beside the floors: a secret room that the hero is in, and the special room that waits for him. There is at
/// most one of each kind, and all go together.
/// </summary>
public sealed class SideRooms(StageManager stage)
{
    /// <summary>Kinds that wait behind a golden elevator. Their order decides what chance picks.</summary>
    public static IReadOnlyList<RoomType> Candidates { get; } = [RoomType.Blessing, RoomType.Pot, RoomType.TreasureBox];

    readonly List<Room> _rooms = [];

    public IReadOnlyList<Room> All => _rooms;

    /// <summary>The room behind the golden elevators of this floor. Null when none is built.</summary>
    public SceneObject? Waiting
    {
        get
        {
            RoomType type = SaveLoadDataManager.Instance.Progress.preparedSecretRoomType;
            foreach (Room room in _rooms)
                if (room.roomType == type)
                    return room.instantiatedRoom;
            return null;
        }
    }

    /// <summary>Whether one of the rooms is being taken down.</summary>
    public bool IsGoing { get; private set; }

    public Room? Find(RoomType type) => _rooms.Find(room => room.roomType == type);

    /// <summary>
    /// Returns the room of that kind, or a new one that isn't built yet. Null for kinds that never lie beside the
    /// floors.
    /// </summary>
    /// <param name="encounterId">Counts through the run from 1.</param>
    public Room? Ensure(RoomType type, int encounterId)
    {
        if (IsOnFloorsOnly(type))
            return null;
        if (Find(type) is { } known)
            return known;
        var room = new Room(
            stage.Squares.BesideFloors(encounterId),
            type,
            StageManager.ROOM_SIZE,
            stage.Rooms.Run.Count + _rooms.Count,
            -1
        );
        room.SetSecretVisitId(encounterId);
        room.SetGridContext(GridContextType.MainWorld);
        _rooms.Add(room);
        return room;
    }

    /// <summary>
    /// Builds the room that waits for the hero: the one that the save names, or a new one. False when there can be none
    /// now.
    /// </summary>
    /// <param name="forceRegenerate">Drops the old one, since the hero has seen it.</param>
    public bool Prepare(bool forceRegenerate)
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            return false;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        // An older save may name a room to rearrange blessings in, which is no longer offered.
        if (forceRegenerate || !progress.inSecretRoom && progress.preparedSecretRoomType == RoomType.BlessRearrange)
            TearDown(clearProgress: true);
        if (progress.preparedSecretRoomType == RoomType.Empty)
        {
            int encounter = Math.Max(0, progress.secretRoomVisitId) + 1;
            IChance chance = RoomRngKeyUtility.CreateDeterministicRandom(
                $"{RoomRngKeyUtility.GetRunScopeId()}|prepared_secret|enc{encounter}"
            );
            progress.preparedSecretRoomType = chance.Pick(Candidates);
            progress.preparedSecretRoomEncounterId = encounter;
        }
        if (TryBuild(progress.preparedSecretRoomType, progress.preparedSecretRoomEncounterId))
            return true;
        Log.Warning(
            $"[SecretRoom] Failed to prepare next special room. type={progress.preparedSecretRoomType}, "
                + $"encounterId={progress.preparedSecretRoomEncounterId}"
        );
        return false;
    }

    /// <summary>
    /// Gives the room that waits another layout, with Zeriz in it, if the hero has enough gold for her by now. That
    /// takes as long as building one.
    /// </summary>
    public void InviteZeriz()
    {
        if (
            Find(SaveLoadDataManager.Instance.Progress.preparedSecretRoomType) is not { SourceEntry: { } entry } room
            || FirstBargains.IsDueIn(room) != true
            || FirstBargains.Has(entry)
        )
            return;
        stage.Choices.Forget(stage.EnsureRecord(room));
        stage.InstantiateFromSaveOrRandom(room);
    }

    /// <summary>Builds a room for the hero to enter now. All others go.</summary>
    public bool Refresh(RoomType type, int encounterId)
    {
        if (IsOnFloorsOnly(type))
        {
            Log.Warning($"[SecretRoom] RefreshSecretRoomInstance ignored invalid type: {type}");
            return false;
        }
        TearDown(clearProgress: false);
        if (TryBuild(type, encounterId))
            return true;
        Log.Warning(
            $"[SecretRoom] Failed to build direct secret room instance. type={type}, encounterId={encounterId}"
        );
        return false;
    }

    /// <param name="clearProgress">Whether the save forgets the room that waits, too.</param>
    public void TearDown(bool clearProgress)
    {
        foreach (Room room in _rooms)
            stage.Rooms.TakeDown(room);
        _rooms.Clear();
        if (clearProgress)
            EmptyRun.ForgetWaitingRoom(SaveLoadDataManager.Instance.Progress);
    }

    /// <summary><see cref="IsGoing"/> is true until the result is disposed. Such scopes don't nest.</summary>
    public IDisposable End() => new Ending(this);

    /// <summary>Called after the floors were built. Builds the side rooms that the save names.</summary>
    public void Restore()
    {
        if (
            GameManager.Instance.CurrentState != GameManager.GameState.InRun
            || SaveLoadDataManager.Instance.CurrentStage is (StageType.Camp or StageType.Tutorial)
        )
            return;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (progress.inSecretRoom && progress.secretRoomType != RoomType.Empty)
            TryBuild(progress.secretRoomType, progress.secretRoomVisitId);
        else if (progress.preparedSecretRoomType != RoomType.Empty)
            Prepare(forceRegenerate: false);
    }

    static bool IsOnFloorsOnly(RoomType type) => type is RoomType.Empty or RoomType.Start or RoomType.Boss;

    bool TryBuild(RoomType type, int encounterId) =>
        Ensure(type, encounterId) is { } room
        && (room.instantiatedRoom is { IsAlive: true } || stage.InstantiateFromSaveOrRandom(room));

    sealed class Ending : IDisposable
    {
        readonly SideRooms _rooms;

        public Ending(SideRooms rooms)
        {
            _rooms = rooms;
            rooms.IsGoing = true;
        }

        public void Dispose() => _rooms.IsGoing = false;
    }
}
