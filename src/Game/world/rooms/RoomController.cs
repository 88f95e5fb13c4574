using System.Collections;
using System.Numerics;
using Audio.BGM;
using Engine;

/// <summary>
/// The room as it stands in the world. It is built once, and then comes to life each time that the hero enters: it
/// shuts its portals, wakes its foes, is cleared and opens again. What it looks after in detail, small classes beside
/// it do.
/// </summary>
public partial class RoomController : Component
{
    const float LongestFallSeconds = 2,
        BossGraceSeconds = 5;

    readonly RoomFoes _foes;
    readonly RoomThings _things;
    readonly HiddenThings _hidden;
    readonly HeldBackBoss _heldBack;
    List<Ref<Enemy>> _falling = [];
    bool _activated,
        _hasAltar,
        _isDressed,
        _areItemsLaid;

    /// <summary>How the room looks and is lit. Seen only while the hero is in it.</summary>
    public SceneObject? roomLight2D;

    public Room? roomData;

    /// <summary>The look that a room of the camp borrows.</summary>
    public StageType visualOverrideStageType;

    /// <summary>The last of those who count has fallen. Not told by a room that had nobody in it.</summary>
    public Action? onRoomCleared;

    public RoomController()
    {
        (_things, _pockets, _hidden, Records, Combat) = (new(this), new(this), new(this), new(this), new(this));
        (_foes, _heldBack) = (new(this, _things), new(this, _things));
    }

    /// <summary>By which its traps go.</summary>
    public CombatClock Combat { get; }

    public bool IsCleared { get; private set; }
    public List<Portal> portals { get; } = [];
    public List<CharacterSpawnData> PlayerSpawnDatas { get; } = [];
    public List<CharacterSpawnData> EnemySpawnDatas { get; } = [];

    public bool IsWaveBossRoom =>
        roomData is { roomType: RoomType.TrialOfBlasphemer } && Object.Get<WaveModeBossRoom>() is not null;
    public bool IsWaveBattleRoom =>
        roomData is { roomType: RoomType.TrialOfBlasphemer } && Object.Get<WaveModeBossRoom>() is null;
    public bool IsCombatRoomType => roomData is { } room && IsCombat(room.roomType);

    // Those who live here.

    public bool HasLivingEnemies => _foes.Alive >= 1 || _foes.IsAwaiting;

    /// <summary>Also the dead ones.</summary>
    public IReadOnlyList<Enemy> SpawnedEnemies => _foes.Spawned;

    public int GetAliveEnemyCount() => _foes.Alive;

    /// <param name="countTowardsClear">The room isn't clear while it lives.</param>
    public void RegisterSpawnedEnemy(Enemy? enemy, bool countTowardsClear)
    {
        if (enemy is null)
            return;
        enemy.RefreshKarmaScaling();
        FoeChoice.ForceElite(enemy, this);
        enemy.CountTowardsClear = countTowardsClear;
        _foes.Add(enemy);
    }

    /// <summary>The room isn't clear while it waits for them. Null for none.</summary>
    public EnemySpawnReservation? ReserveEnemySpawns(
        int expectedCount,
        bool allowForceClear,
        string? sourceTag = null
    ) => _foes.Reserve(expectedCount, allowForceClear, sourceTag);

    /// <summary>They came, or never will. Again, it does nothing.</summary>
    public void CompleteSpawnReservation(EnemySpawnReservation? reservation) => _foes.Complete(reservation);

    /// <summary>For developers. False when there is no place for it.</summary>
    public bool SpawnEnemyAtRandom(EnemyType type)
    {
        Enemy? enemy = FoeChoice.MakeAnywhere(type, this);
        RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy is not null;
    }

    /// <summary>As above.</summary>
    public void KillAllEnemies()
    {
        foreach (Enemy enemy in _foes.Spawned.ToArray())
            if (enemy is { IsAlive: true, IsDie: false })
                enemy.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 999_999 });
    }

    public void RefreshEnemyKarmaScaling()
    {
        foreach (Enemy enemy in _foes.Spawned)
            enemy.RefreshKarmaScaling();
    }

    // What stands here. It goes when the room goes.

    public void RegisterGridTile(GridTile? tile)
    {
        if (tile is not null)
            _things.Tiles.Add(tile);
    }

    public void RegisterGridCover(GridCover? cover)
    {
        if (cover is not null)
            _things.Add(cover);
    }

    public void UnregisterGridCover(GridCover? cover)
    {
        if (cover is not null)
            _things.Remove(cover);
    }

    public void RegisterGridFeature(GridFeature? feature)
    {
        if (feature is not null)
            _things.Features.Add(feature);
    }

    public void UnregisterGridFeature(GridFeature? feature)
    {
        if (feature is not null)
            _things.Features.Remove(feature);
    }

    /// <summary>Dropped and not yet taken.</summary>
    public IReadOnlyList<ItemEntity> SpawnedTrackedItems => _things.Items;

    public void RegisterSpawnedItem(ItemEntity? item) => RegisterGridCover(item);

    public void UnregisterSpawnedItem(ItemEntity? item) => UnregisterGridCover(item);

    public List<GridTile> GetWalkableGridTiles() =>
        [.. _things.Tiles.Where(tile => tile is { IsAlive: true, IsWalkable: true })];

    /// <summary>Where the next hero of a raid's party begins: the place from which the boss was called.</summary>
    public bool TryGetBorderBlockadePartyRespawnPosition(out Vector3 spawnPosition)
    {
        bool isKnown = roomData?.roomType == RoomType.BorderBlockade && _heldBack.PartyStart is { IsWalkable: true };
        spawnPosition = isKnown ? _heldBack.PartyStart?.vector3Pos ?? default : default;
        return isKnown;
    }

    public StageType GetEffectiveStageType() =>
        visualOverrideStageType != StageType.None ? visualOverrideStageType : SaveLoadDataManager.Instance.CurrentStage;

    /// <summary>Null when the room has fewer places for heroes.</summary>
    public CharacterSpawnData? GetPlayerSpawnData(int playerIndex) =>
        playerIndex < PlayerSpawnDatas.Count ? PlayerSpawnDatas[playerIndex] : null;

    // Its life.

    /// <summary>A new room in its place in the world, with all that stands in it. It waits for the hero.</summary>
    /// <param name="look">Of another stage than the one in play.</param>
    public static RoomController Build(Room room, RoomPrefabEntry entry, StageType look = StageType.None)
    {
        Template plan = entry.prefab ?? throw new ArgumentException($"{entry.prefabName} has no template.");
        room.SetSourceEntry(entry);
        StageManager.Instance.FindOrCreateRoomSave(room);
        room.instantiatedRoom = plan.Copy(null, new(room.gridPosition.x, room.gridPosition.y));
        RoomController built = room.instantiatedRoom.Get<RoomController>()
            ?? throw new ArgumentException($"{plan} is no room.");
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
        _heldBack.Forget();
        _foes.Clear();
        CleanupGridRefs();
        (IsCleared, _activated, _hasAltar, _areItemsLaid) = (Records.IsCleared, false, false, false);
        PlayerSpawnDatas.Clear();
        EnemySpawnDatas.Clear();
    }

    /// <summary>Everything that the room's picture names. Foes come when the hero does.</summary>
    public void GenerateRoomContents()
    {
        if (Object.Get<RoomPlan>() is not { } plan || roomData is not { } room)
            return;
        int floor = room.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret
            ? room.floor + 1
            : int.MaxValue;
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            if (
                GridRepository.Instance.GetGridAt(room.GridContext, room.gridPosition + new Vector2Int(x, y)) is
                { } cell
            )
                foreach (Template tile in plan.TilesAt(x, y, floor))
                    TileResolver.CreateObjectFromTile(tile, cell, this);
        portals.Clear();
        Object.GetAllInChildren(portals, alsoInactive: true);
        _isDressed = false;
        if (room.roomType == RoomType.Boss)
            LockAllPortals(true);
        foreach (GridFeature feature in _things.Features)
            feature.Object.Get<StructuralLink>()?.FindAndRegisterLinks();
        _pockets.Find();
        _hidden.Spawn();
        _heldBack.FillIn(plan);
        Object.Get<HiddenMineRockGenerator>()?.Generate(this);
    }

    /// <summary>Decided once in a run. A room never has two altars.</summary>
    public bool ShouldSpawnAlterSpawner(float spawnChance)
    {
        const float ChanceInClassic = 0.7f;
        if (_hasAltar)
            return false;
        if (SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Classic)
            spawnChance = ChanceInClassic;
        return _hasAltar = Records.CommitAltar(
            spawnChance >= RoomRngKeyUtility.CreateDeterministicRoomRandom(roomData, "altar_roll").NextDouble()
        );
    }

    /// <summary>Something may be there, once the room stands.</summary>
    internal void Hide(SecretRoomObjectSpawner spawner, Grid cell) => _hidden.Add(spawner, cell);

    /// <summary>The hero is here. Again, it does nothing until the room was left.</summary>
    public void ActivateRoom()
    {
        if (_activated)
            return;
        _activated = true;
        Dress();
        ShowLight(true);
        if (CameraController.TryGetInstance(out CameraController? camera))
            (camera.HasBoss, camera.Stage) = (roomData?.roomType == RoomType.Boss, roomLight2D?.Get<RoomLook>()?.Stage);
        RoomType type = roomData?.roomType ?? RoomType.Start;
        if (!_areItemsLaid)
            Records.LayItems();
        _areItemsLaid = true;
        bool isWaiting = IsWaveBattleRoom;
        if (!IsCleared && !isWaiting)
        {
            WelcomeThoseWhoLiveHere();
            foreach (Enemy enemy in _foes.Spawned)
                FoeChoice.ForceElite(enemy, this);
            RefreshEnemyKarmaScaling();
            if (_heldBack.TryHold())
            {
                LockAllPortals(false);
                PlayMusic(type);
                TellCount();
                return;
            }
            if (IsCombat(type) && EnemySpawnDatas.Count > 0)
            {
                LockAllPortals(true);
                FoeChoice.Spawn(this, _foes);
                isWaiting = _foes.Alive > 0;
            }
            else if (IsWaveBossRoom)
            {
                Log.Error("[WaveMode] 보스방의 보스 스폰 타일과 단계의 Boss 설정을 확인하세요.");
                isWaiting = true;
            }
            else
                isWaiting = IsCombat(type) ? _foes.Alive > 0 : HasLivingEnemies;
        }
        IsCleared = !isWaiting;
        LockAllPortals(isWaiting);
        PlayMusic(type);
        if (isWaiting)
            TellCount();
    }

    /// <summary>The hero has left, or the room begins anew. What was cleared stays so.</summary>
    public void DeactivateRoom()
    {
        // First, or whatever goes now would clear a room that nobody has fought for.
        _activated = false;
        ShowLight(false);
        _heldBack.Forget();
        TutorialManager.Instance.ClearSpawnedTutorialEffects();
        StopRoutines();
        PutAwayFallen(all: true);
        _falling = _foes.Leave();
        if (_falling.Count > 0 && IsActive)
            Run(Co_PutAwayFallen());
        _things.GiveBackPooled();
    }

    /// <summary>Before the room is destroyed: its cells forget it.</summary>
    public void CleanupGridRefs()
    {
        _pockets.Forget();
        _heldBack.Forget();
        _things.Clear();
    }

    /// <summary>Whatever keeps something in the room's save looks at it again.</summary>
    public void NotifyRoomEntrySyncListeners()
    {
        if (roomData is not { } room)
            return;
        var listeners = new List<IRoomEntrySyncListener>();
        Object.GetAllInChildren(listeners, alsoInactive: true);
        foreach (IRoomEntrySyncListener listener in listeners)
            listener.HandleRoomEntered(this, room);
    }

    public void LockAllPortals(bool locked)
    {
        foreach (Portal portal in portals)
        {
            // The camp alone opens the way out of its shop.
            if (!portal.IsAlive || portal is KarmaShopPortal)
                continue;
            if (locked || roomData?.roomType == RoomType.Lobby)
                portal.Lock();
            else
                portal.Unlock();
        }
    }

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
        if (
            IsCleared
            || !_activated
            || IsWaveBattleRoom && !WaveModeManager.Instance.CanEnterBossRoom(this)
            || _heldBack.IsWaiting
            || !_foes.AreAllGone()
        )
            return;
        IsCleared = true;
        Records.MarkCleared();
        LockAllPortals(false);
        onRoomCleared?.Invoke();
        bool isBoss = roomData?.roomType == RoomType.Boss || IsWaveBossRoom;
        if (
            (isBoss || roomData?.roomType == RoomType.BossExtra)
            && GameManager.Instance.ActivePlayer is { IsDie: false } hero
        )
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
        PlayMusic(roomData?.roomType ?? RoomType.Start);
        TellCount();
    }

    /// <summary>Nobody will come.</summary>
    internal void ClearWithoutFight()
    {
        IsCleared = true;
        LockAllPortals(false);
    }

    protected override void Created() => ShowLight(false);

    protected override void Update() => Combat.Advance();

    protected override void Destroyed()
    {
        _activated = false;
        PutAwayFallen(all: true);
        foreach (Ref<Enemy> falling in _foes.Leave())
            if (falling.Now is { } enemy)
                RoomFoes.PutAway(enemy);
    }

    /// <summary>
    /// Enemies that are part of the room's template. Others are chosen when there are records of them.
    /// </summary>
    void WelcomeThoseWhoLiveHere()
    {
        if (EnemySpawnDatas.Count > 0)
            return;
        var living = new List<Enemy>();
        Object.GetAllInChildren(living, alsoInactive: true);
        foreach (Enemy enemy in living)
            if (
                !enemy.IsDie
                && (
                    enemy.ThisGrid is not null
                    || enemy.Initialize(
                        GridRepository.Instance.GetGridAt(RoomRngKeyUtility.ToGridPos(new(enemy.Object.Position, 0)))
                    )
                )
            )
                RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }

    /// <summary>
    /// Only when somebody comes to see it: most rooms of a stage wait for a long time, some for ever.
    /// </summary>
    void Dress()
    {
        if (
            _isDressed
            || roomData is not { } room
            || Object.Get<RoomPlan>() is not { } plan
            || roomLight2D?.Get<RoomLook>() is not { } look
        )
            return;
        RoomDress.Put(look, plan, this, room);
        _isDressed = true;
    }

    void ShowLight(bool isShown)
    {
        if (roomLight2D is { IsAlive: true })
            roomLight2D.IsOn = isShown;
    }

    void TellCount()
    {
        EventManager.Instance.OnEnemyCountChanged?.Invoke(_foes.Alive);
    }

    bool IsCombat(RoomType type)
    {
        if (type == RoomType.TrialOfBlasphemer)
            return IsWaveBossRoom;
        StageManager stage = StageManager.Instance;
        if (
            stage.TryGetSpecialMap(stage.GetActiveStageType(), out SpecialMapRegistry.Entry? map)
            && map.roomType == type
        )
            return map.tags.Contains(SpecialMapTag.Combat);
        return type
            is RoomType.Combat
                or RoomType.CombatNoSecret
                or RoomType.CombatWithSecret
                or RoomType.Boss
                or RoomType.EventCombat;
    }

    static void PlayMusic(RoomType type)
    {
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        if (stage == StageType.Tutorial)
            Bgm.Raise(BgmEvent.EnterTutorial, default);
        else if (type == RoomType.Lobby)
            Bgm.Raise(BgmEvent.EnterCamp, new(RoomType.Empty, stage));
        else if (type is not (RoomType.Passage or RoomType.Rest))
            Bgm.Raise(BgmEvent.EnterRoom, new(type, stage));
    }

    /// <summary>With what the last foe leaves and counts for, and before anything can end the program.</summary>
    static IEnumerator Co_Keep(bool isBoss)
    {
        yield return Wait.EndOfStep;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ShouldPersistRunSnapshot())
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
        else
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: isBoss);
    }

    /// <summary>They fall on behind the hero's back. One that takes too long is left to itself.</summary>
    IEnumerator Co_PutAwayFallen()
    {
        double latest = Clock.RealTime + LongestFallSeconds;
        for (PutAwayFallen(all: false); _falling.Count > 0 && !Clock.IsRealOver(latest); PutAwayFallen(all: false))
            yield return null;
    }

    void PutAwayFallen(bool all)
    {
        for (int i = _falling.Count - 1; i >= 0; i--)
        {
            if (_falling[i].Now is { IsDie: true } enemy)
            {
                if (!all && !enemy.IsDeathSequenceFinished)
                    continue;
                RoomFoes.PutAway(enemy);
            }
            _falling.RemoveAt(i);
        }
    }
}
