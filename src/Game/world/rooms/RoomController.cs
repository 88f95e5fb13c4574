using System.Collections;
using Engine;

/// <summary>
/// The room as it stands in the world. It is built once, and then comes to life each time that the hero enters: it
/// shuts its portals, wakes its foes, is cleared and opens again. What it looks after in detail, small classes beside
/// it do.
/// </summary>
public partial class RoomController : Component
{
    const float BossGraceSeconds = 5;

    readonly RoomThings _things;
    readonly RoomContents _contents;
    readonly SecretPockets _pockets;
    readonly RoomFoes _foes;
    readonly FallingFoes _falling;
    readonly HeldBackBoss _heldBack;
    bool _activated,
        _areItemsLaid;

    /// <summary>How the room looks and is lit. Seen only while the hero is in it.</summary>
    public SceneObject? roomLight2D;

    /// <summary>How many of the foes that its plan names come at a time. A stage can add some.</summary>
    public int fewestFoes = 4,
        mostFoes = 5;

    /// <summary>A room that stands in no stage counts as the first of its own.</summary>
    public Room roomData = new(default, RoomType.Start, StageManager.ROOM_SIZE, 0, 0);

    /// <summary>The look that a room of the camp borrows.</summary>
    public StageType visualOverrideStageType;

    /// <summary>The last of those who count has fallen. Not told by a room that had nobody in it.</summary>
    public Action? onRoomCleared;

    /// <summary>A wall has fallen, and behind it lies a pocket that nobody knew.</summary>
    public Action? onSecretEntranceOpened;

    public RoomController()
    {
        Records = new(this);
        Combat = new(this);
        _things = new(this);
        _contents = new(this);
        _pockets = new(this);
        _falling = new(this);
        _foes = new(this, _things);
        _heldBack = new(this, _things);
    }

    /// <summary>What the run remembers of the room.</summary>
    public RoomRecords Records { get; }

    /// <summary>The clock by which its traps go.</summary>
    public CombatClock Combat { get; }

    public bool IsCleared { get; private set; }
    public List<Portal> portals { get; } = [];
    public List<CharacterSpawnData> PlayerSpawnDatas { get; } = [];
    public List<CharacterSpawnData> EnemySpawnDatas { get; } = [];

    public RoomType Type => roomData.roomType;

    public bool IsWaveBossRoom => Type == RoomType.TrialOfBlasphemer && Object.Get<WaveModeBossRoom>() is not null;
    public bool IsWaveBattleRoom => Type == RoomType.TrialOfBlasphemer && Object.Get<WaveModeBossRoom>() is null;

    public bool IsCombatRoomType
    {
        get
        {
            if (Type == RoomType.TrialOfBlasphemer)
                return IsWaveBossRoom;
            StageManager stage = StageManager.Instance;
            if (
                stage.TryGetSpecialMap(stage.GetActiveStageType(), out SpecialMapRegistry.Entry? map)
                && map.roomType == Type
            )
                return map.tags.Contains(SpecialMapTag.Combat);
            return Type
                is RoomType.Combat
                    or RoomType.CombatNoSecret
                    or RoomType.CombatWithSecret
                    or RoomType.Boss
                    or RoomType.EventCombat;
        }
    }

    public StageType GetEffectiveStageType() =>
        visualOverrideStageType != StageType.None ? visualOverrideStageType : SaveLoadDataManager.Instance.CurrentStage;

    // The room is built.

    /// <summary>A new room in its place in the world, with all that stands in it. It waits for the hero.</summary>
    /// <param name="look">Of another stage than the one in play.</param>
    public static RoomController Build(Room room, RoomPrefabEntry entry, StageType look = StageType.None)
    {
        room.SetSourceEntry(entry);
        StageManager.Instance.FindOrCreateRoomSave(room);
        room.instantiatedRoom = entry.prefab.Copy(null, new(room.gridPosition.x, room.gridPosition.y));
        var built = room.instantiatedRoom.Need<RoomController>();
        using IDisposable world = StageManager.Instance.GridContextScope(room.GridContext);
        built.visualOverrideStageType = look;
        built.Initialize(room);
        built.GenerateRoomContents();
        return built;
    }

    /// <summary>Once for each placement, before its contents are made.</summary>
    public void Initialize(Room data)
    {
        roomData = data;
        ShowLight(false);
        _foes.Clear();
        CleanupGridRefs();
        IsCleared = Records.IsCleared;
        _activated = false;
        _areItemsLaid = false;
        PlayerSpawnDatas.Clear();
        EnemySpawnDatas.Clear();
    }

    /// <summary>Everything that the room's picture names. Foes come when the hero does.</summary>
    public void GenerateRoomContents()
    {
        if (Object.Get<RoomPlan>() is not { } plan)
            return;
        _contents.Lay(plan);
        portals.Clear();
        Object.GetAllInChildren(portals, alsoInactive: true);
        if (Type == RoomType.Boss)
            LockAllPortals(true);
        foreach (GridFeature feature in _things.Features)
            feature.Object.Get<StructuralLink>()?.FindAndRegisterLinks();
        _pockets.Find();
        _contents.FillHidden();
        _heldBack.FillIn(plan);
        Object.Get<HiddenMineRockGenerator>()?.Generate(this);
    }

    /// <summary>Before the room is destroyed: its cells forget it.</summary>
    public void CleanupGridRefs()
    {
        _pockets.Forget();
        _heldBack.Forget();
        _things.Clear();
    }

    // The hero comes and goes.

    /// <summary>The hero is here. A second call does nothing until he has left.</summary>
    public void ActivateRoom()
    {
        if (_activated)
            return;
        _activated = true;
        _contents.Dress();
        ShowLight(true);
        if (CameraController.TryGetInstance(out CameraController? camera))
        {
            camera.HasBoss = Type == RoomType.Boss;
            camera.Stage = roomLight2D?.Need<RoomLook>().Stage;
        }
        if (!_areItemsLaid)
            Records.LayItems();
        _areItemsLaid = true;

        bool isFoughtFor = IsWaveBattleRoom,
            isQuiet = false;
        if (!IsCleared && !isFoughtFor)
        {
            WelcomeThoseWhoLiveHere();
            isQuiet = _heldBack.TryHold();
            isFoughtFor = !isQuiet && CallFoes();
        }
        // Where a boss is held back, nothing is won yet.
        IsCleared = !isFoughtFor && !isQuiet;
        LockAllPortals(isFoughtFor);
        RoomMusic.Play(Type);
        if (!IsCleared)
            TellCount();
    }

    /// <summary>The hero has left, or the room begins anew. What was cleared stays so.</summary>
    public void DeactivateRoom()
    {
        // This comes first, or the foes that go now would clear a room that nobody has fought for.
        _activated = false;
        ShowLight(false);
        _heldBack.Forget();
        TutorialManager.Instance.ClearSpawnedTutorialEffects();
        StopRoutines();
        // Foes who fell on the visit before have had their time.
        _falling.PutAway(all: true);
        _falling.Take(_foes.Leave());
        _things.GiveBackPooled();
    }

    /// <summary>Whatever keeps something in the room's save looks at it again.</summary>
    public void NotifyRoomEntrySyncListeners()
    {
        var listeners = new List<IRoomEntrySyncListener>();
        Object.GetAllInChildren(listeners, alsoInactive: true);
        Action? entered = null;
        foreach (IRoomEntrySyncListener listener in listeners)
            entered += () => listener.HandleRoomEntered(this, roomData);
        entered.Tell("room", this);
    }

    public void LockAllPortals(bool locked)
    {
        foreach (Portal portal in portals)
        {
            // The camp alone opens the way out of its shop.
            if (!portal.IsAlive || portal is KarmaShopPortal)
                continue;
            if (locked || Type == RoomType.Lobby)
                portal.Lock();
            else
                portal.Unlock();
        }
    }

    // The fight is won.

    /// <summary>The last wave is over.</summary>
    public void TryCompleteWaveBattle()
    {
        if (IsWaveBattleRoom)
            TryMarkCleared();
    }

    /// <summary>Asked whenever somebody fell or didn't come.</summary>
    public void TryMarkCleared()
    {
        // A room that is torn down loses its foes too, but nobody has won.
        if (IsCleared || !_activated || _heldBack.IsWaiting)
            return;
        if (IsWaveBattleRoom && !WaveModeManager.Instance.CanEnterBossRoom(this))
            return;
        _foes.Recount();
        if (HasLivingEnemies)
            return;
        IsCleared = true;
        Records.MarkCleared();
        LockAllPortals(false);
        onRoomCleared.Tell("room", this);
        bool isBoss = Type == RoomType.Boss || IsWaveBossRoom;
        if ((isBoss || Type == RoomType.BossExtra) && GameManager.Instance.ActivePlayer is { IsDie: false } hero)
            hero.HealthSystem.ApplyImmortal(BossGraceSeconds);
        if (isBoss)
            ClassicRun.NoteBoss();
        GameManager.Instance.TryStartFinalRoomAutoClear(this);
        Run(Co_Keep(isBoss));
    }

    /// <summary>The boss who was held back is here.</summary>
    internal void BeginFight(Enemy boss)
    {
        RegisterSpawnedEnemy(boss, countTowardsClear: true);
        LockAllPortals(true);
        RoomMusic.Play(Type);
        TellCount();
    }

    protected override void Created() => ShowLight(false);

    protected override void Update() => Combat.Advance();

    protected override void Destroyed()
    {
        _activated = false;
        _falling.PutAway(all: true);
        foreach (Ref<Enemy> falling in _foes.Leave())
            if (falling.Now is { } enemy)
                RoomFoes.PutAway(enemy);
    }

    void WelcomeThoseWhoLiveHere()
    {
        // Enemies that are part of the room's template. Others are chosen when there are records of them.
        var living = new List<Enemy>();
        if (EnemySpawnDatas.Count == 0)
            Object.GetAllInChildren(living, alsoInactive: true);
        foreach (Enemy enemy in living)
            if (
                !enemy.IsDie
                && (
                    enemy.ThisGrid is not null
                    || enemy.Initialize(GridRepository.Instance.CellAt(enemy.Object.Position))
                )
            )
                RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        foreach (Enemy enemy in _foes.Spawned)
            FoeChoice.ForceElite(enemy, this);
        RefreshEnemyKarmaScaling();
    }

    /// <summary>Brings the foes that the plan has named. False when the room has nobody to fight.</summary>
    bool CallFoes()
    {
        if (IsCombatRoomType && EnemySpawnDatas.Count > 0)
        {
            LockAllPortals(true);
            FoeChoice.Spawn(this, _foes);
            return _foes.Alive > 0;
        }
        if (!IsWaveBossRoom)
            return IsCombatRoomType ? _foes.Alive > 0 : HasLivingEnemies;
        Log.Error("[WaveMode] The boss room has nobody to fight. Its boss spawner or its level's boss is missing.");
        return true;
    }

    void ShowLight(bool isShown)
    {
        if (roomLight2D is { IsAlive: true })
            roomLight2D.IsOn = isShown;
    }

    void TellCount() => EventManager.Instance.OnEnemyCountChanged?.Invoke(_foes.Alive);

    /// <summary>
    /// Saves at the end of the step, when all that the last foe left and was worth is there, and no later.
    /// </summary>
    static IEnumerator Co_Keep(bool isBoss)
    {
        yield return Wait.EndOfStep;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ShouldPersistRunSnapshot())
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
        else
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: isBoss);
    }
}
