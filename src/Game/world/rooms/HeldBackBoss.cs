using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Some modes are a single fight with a boss. He isn't there at first: the room is quiet until the hero has come near
/// enough to the boss's place. In a raid that place is fenced off meanwhile, and the bridge behind the hero falls when
/// the boss appears.
/// </summary>
sealed class HeldBackBoss(RoomController room, RoomThings things)
{
    /// <summary>The boss appears at least this many cells away from the hero.</summary>
    const int LeastGap = 2;

    /// <summary>
    /// Cells from the middle of the room to the hero and to the boss, when its plan has no places for them.
    /// </summary>
    const int FallbackDistance = 4;

    readonly BossFence _fence = new(room);
    readonly RaidBridge _bridge = new(room, things);
    Ambush? _ambush;

    /// <summary>The hero whose steps are listened to.</summary>
    CharacterMove? _heard;
    Routine? _watch;

    /// <summary>The boss is still to come, so there is no fight, but the room isn't clear either.</summary>
    public bool IsWaiting => _ambush is not null;

    /// <summary>Where the hero stood when the boss came. The next hero of the party begins there.</summary>
    public Grid? PartyStart { get; private set; }

    bool IsRaid => room.Type == RoomType.BorderBlockade;

    SpecialMapRegistry.Entry? Map => MapOf(room);

    /// <summary>The room is a single fight with a boss, whether he is held back or not.</summary>
    public static bool IsOneFight(RoomController room) => MapOf(room) is not null;

    /// <summary>
    /// Adds places for the hero and the boss if the room's plan has none, so that it can be played all the same. Called
    /// once the room is built, and before anybody comes.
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
        var at = new Vector3(place.x, place.y, 0);
        room.EnemySpawnDatas.Add(
            new(
                (int)boss.enemyType,
                at,
                RoomRngKeyUtility.BuildSpawnObjectKey(data, "boss_fallback", at, (int)boss.enemyType)
            )
        );
    }

    /// <summary>
    /// Holds the boss back. False when his place is too near for that: then he is there at once, like any other foe.
    /// </summary>
    public bool TryHold()
    {
        if (Map is not { } map || SaveLoadDataManager.Instance.CurrentGameMode != map.gameMode || room.HasLivingEnemies)
            return false;
        if (CellOf(room.PlayerSpawnDatas[0]) is not { } start)
            return false;
        CharacterSpawnData? farthest = room.EnemySpawnDatas.MaxBy(WayTo);
        if (farthest is null || WayTo(farthest) < map.bossHeldFrom)
            return false;

        PartyStart = null;
        _ambush = PlanAmbush(farthest, start.pos, map.bossComesAfter);
        if (IsRaid)
        {
            CloseFence(farthest);
            _bridge.Lay(_ambush.Start, _ambush.Way, _ambush.StepsToBoss);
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
        _ambush = null;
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

    static Ambush PlanAmbush(CharacterSpawnData boss, Vector2Int start, int mostSteps)
    {
        Vector2Int away = RoomRngKeyUtility.ToGridPos(boss.SpawnPos) - start,
            size = SizeOf(boss);
        bool isSideways = Math.Abs(away.x) >= Math.Abs(away.y);
        Vector2Int way = isSideways ? new(Math.Sign(away.x), 0) : new(0, Math.Sign(away.y));
        int distance = isSideways ? Math.Abs(away.x) : Math.Abs(away.y),
            halfBoss = (isSideways ? size.x : size.y) / 2;
        return new(boss, start, way, Math.Min(mostSteps, distance - halfBoss - LeastGap));
    }

    static Grid? CellOf(CharacterSpawnData record) => GridRepository.Instance.CellAt(record.SpawnPos);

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
        if (_ambush is not { } ambush || !ambush.IsSprungAt(cell.pos))
            return;
        if (IsRaid)
            PartyStart = cell;
        _fence.Open();
        if (FoeChoice.Make(ambush.Boss, room) is not { } enemy)
        {
            // Somebody stands in the boss's place. The hero's next step tries again.
            if (IsRaid)
                CloseFence(ambush.Boss);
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

    /// <param name="Start">The cell where the hero begins.</param>
    /// <param name="Way">One cell from there towards the boss, along a row or a column.</param>
    /// <param name="StepsToBoss">How far that way the hero has to come until the boss appears.</param>
    sealed record Ambush(CharacterSpawnData Boss, Vector2Int Start, Vector2Int Way, int StepsToBoss)
    {
        public bool IsSprungAt(Vector2Int hero) =>
            (hero.x - Start.x) * Way.x + (hero.y - Start.y) * Way.y >= StepsToBoss;
    }
}
