using System.Collections;
using Engine;

/// <summary>
/// In the modes that are one fight with one boss he stays away at first: the room is quiet, and only a hero who has
/// come near enough brings him out. In a raid his place is fenced off, and the bridge that the hero came over falls.
/// </summary>
sealed class HeldBackBoss(RoomController room, RoomThings things)
{
    /// <summary>The boss would come out upon a hero who is nearer.</summary>
    const int LeastGap = 2;

    /// <summary>Cells from the middle to the hero and to the boss, where the plan forgot them.</summary>
    const int FallbackDistance = 4;

    readonly BossFence _fence = new(room);
    readonly RaidBridge _bridge = new(room, things);
    CharacterSpawnData? _boss;
    Vector2Int _start,
        _way;
    int _due;
    CharacterMove? _heard;
    Routine? _watch;

    /// <summary>The boss is still to come, so the room is neither fought for nor clear.</summary>
    public bool IsWaiting => _boss is not null;

    /// <summary>Where the hero stood when the boss came. The next hero of the party begins there.</summary>
    public Grid? PartyStart { get; private set; }

    bool IsRaid => room.Type == RoomType.BorderBlockade;

    SpecialMapRegistry.Entry? Map => MapOf(room);

    /// <summary>The whole room is a fight with one boss, also where he isn't held back.</summary>
    public static bool IsOneFight(RoomController room) => MapOf(room) is not null;

    /// <summary>
    /// A plan that forgot the hero or the boss can be played all the same. Called once the room stands, and before
    /// anybody comes.
    /// </summary>
    public void FillIn(RoomPlan plan)
    {
        if (Map is null)
            return;
        Room data = room.roomData;
        var middle = data.gridPosition + new Vector2Int((plan.Columns - 1) / 2, (plan.Rows - 1) / 2);
        if (room.PlayerSpawnDatas.Count == 0)
            room.PlayerSpawnDatas.Add(
                new((int)GameManager.Instance.currentPlayerType, new(middle.x, middle.y - FallbackDistance, 0), null)
            );
        if (room.EnemySpawnDatas.Count > 0)
            return;
        var place = new Vector2Int(middle.x, middle.y + FallbackDistance);
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(data, "boss_pick", place);
        if (DataManager.Instance.EnemyDB.GetRandomBossForStage(room.GetEffectiveStageType(), chance) is not { } boss)
        {
            Log.Error($"[RoomController] {data.roomType} of {room.GetEffectiveStageType()} has no boss.");
            return;
        }
        Log.Warning($"[RoomController] The plan of {data.PrefabName} names nobody to fight: {boss.enemyType} comes.");
        var at = new System.Numerics.Vector3(place.x, place.y, 0);
        room.EnemySpawnDatas.Add(
            new(
                (int)boss.enemyType,
                at,
                RoomRngKeyUtility.BuildSpawnObjectKey(data, "boss_fallback", at, (int)boss.enemyType)
            )
        );
    }

    /// <summary>
    /// False when the boss stands too near to be held back: then he is there at once, like any other foe.
    /// </summary>
    public bool TryHold()
    {
        if (Map is not { } map || SaveLoadDataManager.Instance.CurrentGameMode != map.gameMode || room.HasLivingEnemies)
            return false;
        if (CellOf(room.GetPlayerSpawnData(0)) is not { } start)
            return false;
        CharacterSpawnData? farthest = room.EnemySpawnDatas.MaxBy(WayTo);
        if (farthest is null || WayTo(farthest) < map.bossHeldFrom)
            return false;

        _boss = farthest;
        _start = start.pos;
        PartyStart = null;
        Vector2Int away = RoomRngKeyUtility.ToGridPos(farthest.SpawnPos) - _start;
        bool isSideways = Math.Abs(away.x) >= Math.Abs(away.y);
        _way = isSideways ? new(Math.Sign(away.x), 0) : new(0, Math.Sign(away.y));
        Vector2Int size = SizeOf(farthest);
        _due = Math.Min(map.bossComesAfter, Along(away) - (isSideways ? size.x : size.y) / 2 - LeastGap);
        if (IsRaid)
        {
            CloseFence(farthest);
            _bridge.Lay(_start, _way, _due);
        }
        _watch = room.Run(Co_Watch());
        return true;

        int WayTo(CharacterSpawnData record) => GridRepository.Instance.GetManhattanDistance(start, CellOf(record));
    }

    /// <summary>The room is left, or torn down.</summary>
    public void Forget()
    {
        _watch?.Stop();
        _watch = null;
        Hear(null);
        _fence.Open();
        _boss = null;
    }

    static SpecialMapRegistry.Entry? MapOf(RoomController room) =>
        StageManager.Instance.TryGetSpecialMap(
            StageManager.Instance.GetActiveStageType(),
            out SpecialMapRegistry.Entry? map
        )
        && map.roomType == room.Type
        && map.tags.Contains(SpecialMapTag.SingleBoss)
            ? map
            : null;

    int Along(Vector2Int way) => way.x * _way.x + way.y * _way.y;

    static Grid? CellOf(CharacterSpawnData? record) =>
        record is null ? null : GridRepository.Instance.CellAt(record.SpawnPos);

    static Vector2Int SizeOf(CharacterSpawnData record)
    {
        EnemyData kind = DataManager.Instance.EnemyDB.GetEnemyByID(record.SpawnID)!; // Records name nobody else.
        return kind.prefab.Need<Enemy>().data.gridSize;
    }

    /// <summary>Listens to the steps of the hero in play, also after a change of heroes.</summary>
    IEnumerator Co_Watch()
    {
        while (true)
        {
            CharacterMove? mover = GameManager.Instance.ActivePlayer?.MoveSystem;
            if (mover != _heard)
                Hear(mover);
            yield return null;
        }
    }

    void Hear(CharacterMove? mover)
    {
        if (_heard is not null)
            _heard.OnMoveEnd -= HeroMoved;
        _heard = mover;
        if (mover is not null)
            mover.OnMoveEnd += HeroMoved;
    }

    void HeroMoved(Character hero, Grid cell)
    {
        if (_boss is not { } boss || Along(cell.pos - _start) < _due)
            return;
        if (IsRaid)
            PartyStart = cell;
        _fence.Open();
        if (FoeChoice.Make(boss, room) is not { } enemy)
        {
            // Somebody stands in his place. The next step tries again.
            if (IsRaid)
                CloseFence(boss);
            return;
        }
        Forget();
        if (IsRaid)
            _bridge.Fall(cell);
        room.BeginFight(enemy);
    }

    void CloseFence(CharacterSpawnData boss) =>
        _fence.Close(
            new(RoomRngKeyUtility.ToGridPos(boss.SpawnPos), SizeOf(boss)),
            ((EnemyType)boss.SpawnID).ToString()
        );
}
