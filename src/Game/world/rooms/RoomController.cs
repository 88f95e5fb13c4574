using System.Collections;
using Engine;

/// <summary>
/// A room in the world. It is built once (<see cref="Build"/>). Each time that the hero enters
/// (<see cref="ActivateRoom"/>) it shuts its portals if there is a fight, and opens them when the last enemy has fallen
/// (<see cref="TryMarkCleared"/>). The details are left to the small classes in the fields below.
/// </summary>
public partial class RoomController : Component
{
    /// <summary>How long nothing that a beaten boss has left behind hurts the hero.</summary>
    internal const float BossGraceSeconds = 5;

    readonly RoomThings _things;
    readonly RoomContents _contents;
    readonly SecretPockets _pockets;
    readonly RoomFoes _foes;
    readonly HeldBackBoss _heldBack;

    /// <summary>The hero is in the room.</summary>
    bool _activated;

    /// <summary>Items that were left here before the game was closed lie in the room again.</summary>
    bool _areItemsLaid;

    /// <summary>
    /// The look and the light of the room, switched on only while the hero is in it. Tests build rooms without one.
    /// </summary>
    public SceneObject? roomLight2D;

    /// <summary>How many of the enemies in the room's plan appear. A stage can add some.</summary>
    public int fewestFoes = 4,
        mostFoes = 5;

    /// <summary>Set by <see cref="Initialize"/>. A room that belongs to no stage keeps this value.</summary>
    public Room roomData = new(default, RoomType.Start, StageManager.ROOM_SIZE, 0, 0);

    /// <summary>Another stage's look, which a room of the camp can have.</summary>
    public StageType visualOverrideStageType;

    /// <summary>The last enemy that counts has fallen. Not raised in rooms without a fight.</summary>
    public Action? onRoomCleared;

    /// <summary>The hero has broken into a secret pocket.</summary>
    public Action? onSecretEntranceOpened;

    public RoomController()
    {
        Records = new(this);
        Combat = new(this);
        _things = new(this);
        _contents = new(this);
        _pockets = new(this);
        _foes = new(this, _things);
        _heldBack = new(this, _things);
    }

    /// <summary>The room was locked or unlocked, or is so still.</summary>
    internal event Action? LockChanged;

    /// <summary>What the save remembers of the room.</summary>
    public RoomRecords Records { get; }

    /// <summary>The clock of its traps.</summary>
    public CombatClock Combat { get; }

    public bool IsCleared { get; private set; }

    /// <summary>Nobody may leave, because the hero is still to come or to win.</summary>
    public bool IsLocked { get; private set; } = true;
    public List<Portal> portals { get; } = [];
    public List<CharacterSpawnData> PlayerSpawnDatas { get; } = [];
    public List<CharacterSpawnData> EnemySpawnDatas { get; } = [];

    public RoomType Type => roomData.roomType;

    public bool IsWaveBossRoom => Type == RoomType.TrialOfBlasphemer && Object.Get<WaveModeBossRoom>() is not null;
    public bool IsWaveBattleRoom => Type == RoomType.TrialOfBlasphemer && Object.Get<WaveModeBossRoom>() is null;

    /// <summary>Whether a boss decides here, at the end of a stage or in a mode that is one fight.</summary>
    internal bool IsDecidedByBoss => Type == RoomType.Boss || IsWaveBossRoom || HeldBackBoss.IsOneFight(this);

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

    /// <summary>
    /// Makes a room in its place in the world, with everything that stands in it. Then it waits for the hero.
    /// </summary>
    /// <param name="look">The stage whose look the room has, if it isn't the one in play.</param>
    public static RoomController Build(Room room, RoomPrefabEntry entry, StageType look = StageType.None)
    {
        room.SetSourceEntry(entry);
        StageManager.Instance.FindOrCreateRoomSave(room);
        room.instantiatedRoom = entry.prefab.Copy(null, new(room.gridPosition.x, room.gridPosition.y));
        room.instantiatedRoom.Get<RoomPlan>()?.isMirrored = entry.isMirrored;
        var built = room.instantiatedRoom.Need<RoomController>();
        using IDisposable world = StageManager.Instance.GridContextScope(room.GridContext);
        built.visualOverrideStageType = look;
        built.Initialize(room);
        built.GenerateRoomContents();
        return built;
    }

    /// <summary>Binds the room to its place in the stage and begins it afresh, before its contents are made.</summary>
    public void Initialize(Room data)
    {
        roomData = data;
        ShowLight(false);
        _foes.Clear();
        CleanupGridRefs();
        IsCleared = Records.IsCleared;
        IsLocked = !IsCleared;
        _activated = false;
        _areItemsLaid = false;
        PlayerSpawnDatas.Clear();
        EnemySpawnDatas.Clear();
    }

    /// <summary>
    /// Makes everything that the room's plan names. What is hidden and most enemies come only when the hero enters,
    /// since all floors are built before he is on any of them, and enemies are as strong as the floor he is on.
    /// </summary>
    public void GenerateRoomContents()
    {
        if (Object.Get<RoomPlan>() is not { } plan)
            return;
        _contents.Lay(plan);
        portals.Clear();
        Object.GetAllInChildren(portals, alsoInactive: true);
        foreach (GridFeature feature in _things.Features)
            feature.Object.Get<StructuralLink>()?.FindAndRegisterLinks();
        _pockets.Find();
        _heldBack.FillIn(plan);
        Object.Get<HiddenMineRockGenerator>()?.Generate(this);
    }

    /// <summary>Takes the room and its things off the cells. Must be called before the room is destroyed.</summary>
    public void CleanupGridRefs()
    {
        _pockets.Forget();
        _heldBack.Forget();
        _things.Clear();
    }

    // The hero comes and goes.

    /// <summary>The hero has entered. A second call does nothing until he has left.</summary>
    public void ActivateRoom()
    {
        if (_activated)
            return;
        _activated = true;
        RoomRounds.Enter(roomData);
        _contents.FillHidden();
        _contents.Dress();
        ShowLight(true);
        // The scene may be on its way out, and its camera gone.
        if (CameraController.TryGetInstance(out CameraController? camera))
        {
            camera.HasBoss = Type == RoomType.Boss;
            camera.Stage = roomLight2D?.Need<RoomLook>().Stage;
        }
        if (!_areItemsLaid)
            Records.LayItems();
        _areItemsLaid = true;

        bool isFight = IsWaveBattleRoom,
            isBossHeldBack = false;
        if (!IsCleared && !isFight)
        {
            AddResidents();
            isBossHeldBack = _heldBack.TryHold();
            isFight = !isBossHeldBack && CallFoes();
        }
        IsCleared = !isFight && !isBossHeldBack;
        LockAllPortals(isFight);
        RoomMusic.Play(Type);
        if (!IsCleared)
            TellCount();
    }

    /// <summary>The hero has left, or the room begins again. If it was cleared, it stays cleared.</summary>
    public void DeactivateRoom()
    {
        // This comes first. Otherwise removing the enemies would count as clearing the room.
        _activated = false;
        ShowLight(false);
        _heldBack.Forget();
        TutorialManager.Instance.ClearSpawnedTutorialEffects();
        StopRoutines();
        ModuleExecutor.TakeBackThoseOfFoes();
        _foes.Leave();
        _things.GiveBackPooled();
    }

    /// <summary>Lets all parts of the room that depend on its state or its save check it again.</summary>
    public void NotifyRoomEntrySyncListeners()
    {
        var listeners = new List<IRoomEntrySyncListener>();
        Object.GetAllInChildren(listeners, alsoInactive: true);
        Action? entered = null;
        foreach (IRoomEntrySyncListener listener in listeners)
            entered += () => listener.HandleRoomEntered(this, roomData);
        entered.Tell("room", this);
    }

    /// <summary>Each portal decides for itself what that means for it.</summary>
    public void LockAllPortals(bool locked)
    {
        IsLocked = locked;
        LockChanged?.Invoke();
    }

    // The fight is won.

    /// <summary>The last wave is over.</summary>
    public void TryCompleteWaveBattle()
    {
        if (IsWaveBattleRoom)
            TryMarkCleared();
    }

    /// <summary>
    /// Clears the room if no enemy is left. Called whenever one has died, or an announced one won't come.
    /// </summary>
    public void TryMarkCleared()
    {
        // A room that the hero has left loses its enemies too, but he hasn't won.
        if (IsCleared || !_activated || _heldBack.IsWaiting)
            return;
        if (IsWaveBattleRoom && !WaveModeManager.Instance.CanEnterBossRoom(this))
            return;
        _foes.Recount();
        if (HasLivingEnemies)
            return;
        IsCleared = true;
        RoomFoes.EndBlows();
        Records.MarkCleared();
        LockAllPortals(false);
        onRoomCleared.Tell("room", this);
        EventManager.TellEach(EventManager.Instance.OnRoomCleared, this);
        bool isBoss = Type == RoomType.Boss || IsWaveBossRoom;
        if ((isBoss || Type == RoomType.BossExtra) && GameManager.Instance.ActivePlayer is { IsDie: false } hero)
        {
            hero.HealthSystem.ApplyImmortal(BossGraceSeconds);
            // Whatever he does was meant for the boss.
            hero.thisController.FlushInputsAndActions();
        }
        if (IsDecidedByBoss)
            GameManager.Instance.Mode?.BossFell();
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
        _foes.Leave();
        _foes.PutAwayFalling();
    }

    /// <summary>
    /// Adds the enemies that are part of the room's template, if its plan names no others. Nobody has to find those who
    /// hide.
    /// </summary>
    void AddResidents()
    {
        var living = new List<Enemy>();
        if (EnemySpawnDatas.Count == 0)
            Object.GetAllInChildren(living, alsoInactive: true);
        foreach (Enemy enemy in living)
            if (
                enemy is { IsDie: false, SpawnSource: not SpawnSource.SecretRoom }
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

    /// <summary>Brings the enemies that the plan names. False when there is nobody to fight.</summary>
    bool CallFoes()
    {
        if (IsCombatRoomType && EnemySpawnDatas.Count > 0)
        {
            FoeChoice.Spawn(this, _foes);
            return _foes.Alive > 0;
        }
        if (!IsWaveBossRoom)
            return IsCombatRoomType ? _foes.Alive > 0 : HasLivingEnemies;
        Log.Error("[WaveMode] The boss room has nobody to fight. Its boss spawner or its level's boss is missing.");
        return true;
    }

    void ShowLight(bool isShown) => roomLight2D?.IsOn = isShown;

    void TellCount() => EventManager.Instance.OnEnemyCountChanged?.Invoke(_foes.Alive);

    /// <summary>
    /// Saves at the end of the step. By then the last enemy has dropped his items and the rewards for him are counted.
    /// </summary>
    static IEnumerator Co_Keep(bool isBoss)
    {
        yield return Wait.EndOfStep;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // If this device goes to sleep now, nobody has to beat that boss again on another one.
        if (isBoss)
            save.Copies.WantAtOnce();
        if (save.ShouldPersistRunSnapshot())
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
        else
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: isBoss);
    }
}
