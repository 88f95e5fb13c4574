using Engine;

/// <summary>
/// Plays one room after another, as a run would. Whoever leaves through the open gate comes into the next one. The
/// arrow keys change the stage and the kind of room, N goes on at once, K lets all foes fall, I lets nothing hurt the
/// hero, T takes a boss all but the last seconds of his time, H more than half of his health.
/// </summary>
public sealed class RoomGallery : Tryout
{
    /// <summary>A round has at least so many floors, since foes, traps and looks change on the way.</summary>
    const int FewestFloors = 30,
        Pickaxes = 20,
        Keys = 9,
        Gold = 30;
    const float SecondsToMourn = 3,
        LastSeconds = 3,
        SecondHalf = 0.49f;

    public required Template hero;
    public StageType stage = StageType.Prison;

    /// <summary>If none are given, all that have a look of their own.</summary>
    public StageType[] stages = [];

    /// <summary>When given, only these rooms are shown, in this order.</summary>
    public Template[] layouts = [];

    /// <summary>These count as one kind, which is shown first.</summary>
    public RoomType[] types = [RoomType.CombatNoSecret, RoomType.CombatWithSecret, RoomType.Boss];

    /// <summary>The rooms of the stage, sorted by the kind that the arrow keys choose.</summary>
    RoomPrefabEntry[][] _kinds = [];
    int _kind,
        _next;
    bool _isSafe;

    int Floors => Math.Max(FewestFloors, _kinds[_kind].Length);
    static EnemyBoss? Boss => GameManager.Instance.CurrentRoom?.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault();

    protected override void Created()
    {
        if (stages.Length == 0)
            stages =
            [
                .. Game.Of<Content>()
                    .All<PlaceLook>()
                    .Select(place => place.stage)
                    .Where(one => one != StageType.None)
                    .Order(),
            ];
        FindKinds();
        On("next stage", Key.Right, () => ChangeStage(1));
        On("previous stage", Key.Left, () => ChangeStage(-1));
        On("next kind", Key.Up, () => ChangeKind(1));
        On("previous kind", Key.Down, () => ChangeKind(-1));
        On("next room", Key.N, GoOn);
        On("fell foes", Key.K, () => GameManager.Instance.CurrentRoom?.KillAllEnemies());
        On("nothing hurts", Key.I, () =>
            GameManager.Instance.ActivePlayer?.HealthSystem.SetCheatImmortal(_isSafe = !_isSafe)
        );
        On("end of time", Key.T, () => Boss?.Time.Cut(LastSeconds));
        On("second half", Key.H, () => Boss?.HealthSystem.SetCurrentHealth(Boss.HealthSystem.MaxHp * SecondHalf, 0));
    }

    protected override void Started()
    {
        GameManager.AllPlayers.Clear();
        GoOn();
    }

    protected override void Update()
    {
        if (
            GameManager.Instance.CurrentRoom is { IsCleared: true } room
            && GameManager.Instance.ActivePlayer is { ThisGrid: { } cell }
            && room.portals.Exists(way =>
                way is { IsOpen: true, Type: not PortalType.ToSpecificFloor } && way.ThisGrid == cell
            )
        )
            GoOn();
    }

    void ChangeStage(int by)
    {
        stage = stages[(Array.IndexOf(stages, stage) + by + stages.Length) % stages.Length];
        _next--;
        FindKinds();
        GoOn();
    }

    void ChangeKind(int by)
    {
        _kind = (_kind + by + _kinds.Length) % _kinds.Length;
        _next = 0;
        GoOn();
    }

    void FindKinds()
    {
        _kinds = layouts.Length > 0 ? [FindLayouts()] : FindKindsOfStage();
        _kind = Math.Min(_kind, _kinds.Length - 1);
    }

    RoomPrefabEntry[] FindLayouts() =>
        [
            .. layouts.Select(layout =>
                Game.Of<Content>()
                    .All<RoomDatabase>()
                    .SelectMany(rooms => rooms.allRooms)
                    .First(room => room.prefab == layout)
            ),
        ];

    /// <summary>Of each type, the rooms made for this stage; without any, those that fit all stages.</summary>
    RoomPrefabEntry[][] FindKindsOfStage()
    {
        // Some bosses have a mode and rooms of their own.
        RoomDatabase rooms = StageManager.Instance.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map)
            ? map.roomDatabase
            : DataManager.Instance.RoomDB;
        return
        [
            .. from room in rooms.allRooms
            group room by types.Contains(room.roomType) ? types[0] : room.roomType into kind
            orderby kind.Key == types[0] descending
            select Fitting([.. kind]),
        ];

        RoomPrefabEntry[] Fitting(RoomPrefabEntry[] kind)
        {
            RoomType[] own = [.. kind.Where(IsOwn).Select(room => room.roomType)];
            RoomPrefabEntry[] fitting =
            [
                .. kind.Where(room => own.Contains(room.roomType) ? IsOwn(room) : room.stageCode == 0),
            ];
            return fitting.Length > 0 ? fitting : kind;
        }
        bool IsOwn(RoomPrefabEntry room) => room.stageCode == (int)stage;
    }

    void GoOn()
    {
        GameManager game = GameManager.Instance;
        StageManager run = StageManager.Instance;
        int floor = _next % Floors;
        RoomPrefabEntry[] rooms = _kinds[_kind];
        RoomController? left = game.CurrentRoom;
        PrepareRun(floor, rooms);
        // The hero may have gone to the camp meanwhile, which has fewer rooms.
        if (run.GetRoom(floor) is not { } room)
            return;
        // The next room may stand on the same cells.
        left?.DeactivateRoom();
        left?.CleanupGridRefs();
        RoomController built = RoomController.Build(room, rooms[floor % rooms.Length], stage);
        run.SetCurrentFloor(floor);
        game.SetState(GameManager.GameState.InRun);
        _next++;
        if (game.ActivePlayer is null)
            Welcome(built);
        game.EnterRoom(built);
        game.BroadcastRoomStart(room);
        left?.Object.Destroy();
    }

    /// <summary>As if the hero had come so far in a run of these rooms.</summary>
    void PrepareRun(int floor, RoomPrefabEntry[] rooms)
    {
        StageManager run = StageManager.Instance;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // The rooms of a special map work only in the stage of that map.
        save.Progress.currentStage = run.TryGetSpecialMap(stage, out _) ? stage : StageType.Prison;
        // A run that was left for this gallery has other rooms, and could not go on.
        save.ActiveRun.runInProgress = false;
        // Each round is a new run: its walls stand again, and there are pickaxes for them, and gold to spend.
        if (floor == 0)
        {
            save.Progress.rooms.Clear();
            save.Runtime.inventory.pickaxes = Pickaxes;
            save.Runtime.inventory.keys = Keys;
            save.Runtime.inventory.gold = Gold;
            ItemManager.Instance.BootFromSave(true);
        }
        // Another run that was begun meanwhile may have fewer rooms.
        if (floor == 0 || run.GetRoom(floor) is null)
            run.LayRun(
                new StageData(1, [.. Enumerable.Range(0, Floors).Select(i => rooms[i % rooms.Length].roomType)], 1)
            );
    }

    void Welcome(RoomController room)
    {
        if (
            room.GetPlayerSpawnData(0) is not { } start
            || GridRepository.Instance.GetGridAt(start.SpawnPos) is not { } cell
        )
            return;
        Player player = GalleryHeroes.Bring(hero, Object, cell);
        EventManager.Instance.OnPlayerSpawned?.Invoke(player);
        player.HealthSystem.OnDied += () =>
        {
            if (player.IsDie)
                Mourn();
        };
    }

    /// <summary>No run ends here, so nothing is paid out.</summary>
    void Mourn()
    {
        GameManager.Instance.SetState(GameManager.GameState.None);
        After(SecondsToMourn, () => Game.Scenes.Load(Game.Scenes.ActiveName!)); // The one with this gallery.
    }
}
