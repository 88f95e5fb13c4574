using System.Collections;
using Engine;

/// <summary>
/// Summons the enemies of a wave onto free cells near it. Each cell is reserved until its enemy is there. The totem
/// can't be broken.
/// </summary>
public sealed class WaveMonsterTotem : GridFeature
{
    const int SpawnRadius = 3;

    /// <summary>Plays on the cell until the enemy comes.</summary>
    public required Template summonEffectPrefab;
    public float spawnDelaySeconds = 0.6f;

    readonly List<PendingSummon> _pending = [];

    public override BreakType FeatureBreakType => BreakType.UnBreakable;

    /// <summary>An enemy was summoned and isn't there yet.</summary>
    public bool HasPendingMonsterSpawn => _pending.Exists(static summon => summon.IsCellHeld);

    public static bool IsSpawnGridFree(Grid? grid, GridEntity? reservationOwner) =>
        grid is { IsWalkable: true, ImpossibleSpawn: false, HasCovers: false }
        && !grid.HasMainObject()
        && (grid.ReservedBy is null || grid.ReservedBy == reservationOwner);

    /// <summary>Summons as many of the monsters as there are free cells for.</summary>
    public void SpawnMonsters(IReadOnlyList<WaveModeConfig.MonsterEntry>? monsters, RoomController? room)
    {
        if (!IsActive || ThisGrid is not { } own || monsters is null || room is null || OwnRoom != room)
            return;
        List<GridTile> tiles = room.GetWalkableGridTiles();
        foreach (WaveModeConfig.MonsterEntry monster in monsters)
        {
            if (DataManager.Instance.EnemyDB.GetEnemyByID((int)monster.enemyType) is not { } kind)
                continue;
            if (FindSpawnGrid(own, tiles) is not { } cell)
                return;
            cell.Reserve(this);
            var summon = new PendingSummon(cell, room, kind, monster)
            {
                Effect = Pool.Get(summonEffectPrefab, new(cell.x, cell.y)),
            };
            _pending.Add(summon);
            Run(Co_Summon(summon));
        }
    }

    /// <summary>Each summon frees its cell and its effect when its routine ends.</summary>
    public void CancelPendingSummons() => StopRoutines();

    /// <summary>Only tearing down the room removes the totem.</summary>
    public override void BreakObstacle()
    {
        if (IsTornDown)
            base.BreakObstacle();
    }

    /// <summary>The nearest free cell; of several, the one furthest to the left, and then the lowest.</summary>
    static Grid? FindSpawnGrid(Grid own, List<GridTile> tiles)
    {
        Grid? best = null;
        (int, int, int) least = default;
        foreach (GridTile tile in tiles)
        {
            if (tile.ThisGrid is not { } cell || !IsSpawnGridFree(cell, null))
                continue;
            int dx = cell.x - own.x,
                dy = cell.y - own.y;
            if (Math.Max(Math.Abs(dx), Math.Abs(dy)) > SpawnRadius)
                continue;
            (int, int, int) place = (dx * dx + dy * dy, cell.x, cell.y);
            if (best is null || place.CompareTo(least) < 0)
            {
                best = cell;
                least = place;
            }
        }
        return best;
    }

    IEnumerator Co_Summon(PendingSummon summon)
    {
        try
        {
            yield return Wait.Seconds(spawnDelaySeconds);
            bool isWanted = IsStillWanted(summon);
            // The cell is freed before the enemy comes, or he would find it taken.
            GiveCellBack(summon);
            if (isWanted)
                Bring(summon);
            // Waits for the effect, which ends by itself. If the wave is called off first, Release takes it away.
            while (summon.Effect.Now is { IsActive: true })
                yield return null;
        }
        finally
        {
            Release(summon);
        }
    }

    bool IsStillWanted(PendingSummon summon) =>
        IsSpawnGridFree(summon.Cell, this)
        && WaveModeManager.Instance.CurrentState == WaveModeManager.WaveState.InWave
        && GameManager.Instance.CurrentState == GameManager.GameState.InRun
        && GameManager.Instance.CurrentRoom == summon.Room;

    void Bring(PendingSummon summon)
    {
        SceneObject body = Pool.Get(summon.Kind.prefab, new(summon.Cell.x, summon.Cell.y));
        var enemy = body.Need<Enemy>();
        enemy.enemyData = summon.Kind;
        if (
            !enemy.InitializeWithSpawnMultipliers(
                summon.Cell,
                summon.Monster.healthMultiplier,
                summon.Monster.attackMultiplier
            )
        )
        {
            Pool.Return(body);
            return;
        }
        enemy.isSummonedEnemy = true;
        WaveModeManager.Instance.TrackWaveEnemy(enemy, summon.Room);
        summon.Room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }

    void GiveCellBack(PendingSummon summon)
    {
        if (!summon.IsCellHeld)
            return;
        summon.IsCellHeld = false;
        summon.Cell.ReleaseReservation(this);
    }

    void Release(PendingSummon summon)
    {
        _pending.Remove(summon);
        GiveCellBack(summon);
        if (summon.Effect.Now is { IsActive: true } effect)
            Pool.Return(effect);
    }

    sealed class PendingSummon(Grid cell, RoomController room, EnemyData kind, WaveModeConfig.MonsterEntry monster)
    {
        public Grid Cell => cell;
        public RoomController Room => room;
        public EnemyData Kind => kind;
        public WaveModeConfig.MonsterEntry Monster => monster;
        public Ref<SceneObject> Effect { get; init; }
        public bool IsCellHeld { get; set; } = true;
    }
}
