using System.Numerics;
using Engine;

/// <summary>
/// Chooses the enemies of a room among all that could be there. In one run it is always the same ones.
/// </summary>
static class FoeChoice
{
    public static void Spawn(RoomController room, RoomFoes foes)
    {
        foreach (CharacterSpawnData record in Choose(room))
            if (!room.Records.HasFallen(record.RngObjectKey) && Make(record, room) is { } enemy)
                foes.Add(enemy);
    }

    /// <summary>Chooses one of the enemies that live in the stage. Null when nobody lives there.</summary>
    /// <param name="roll">Names the purpose. Each one has its own random numbers.</param>
    public static EnemyData? Pick(string roll, Grid cell, RoomController room)
    {
        List<EnemyData> living = [];
        DataManager.Instance.EnemyDB.GetSpawnableEnemies(room.GetEffectiveStageType(), living);
        if (FirstRuns.AreNow)
            living.RemoveAll(kind => room.roomData.floor + 1 < kind.newcomersFromFloor);
        return living.Count == 0
            ? null
            : living[
                RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, roll, cell.pos).Next(0, living.Count)
            ];
    }

    /// <summary>Adds an enemy to those that may appear when the hero enters the room.</summary>
    public static void Expect(EnemyData enemy, string source, Grid cell, RoomController room) =>
        room.EnemySpawnDatas.Add(
            new(
                (int)enemy.enemyType,
                cell.vector3Pos,
                RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, source, cell.vector3Pos, (int)enemy.enemyType)
            )
        );

    /// <summary>Null when there is no place for it.</summary>
    public static Enemy? Make(CharacterSpawnData record, RoomController room, bool mayBeElite = true)
    {
        EnemyData entry = DataManager.Instance.EnemyDB.GetEnemyByID(record.SpawnID)!; // Each kind has one.
        if (GridRepository.Instance.CellAt(record.SpawnPos) is not { } cell)
            return null;
        SceneObject body = Pool.Get(entry.prefab, new Vector2(cell.x, cell.y));
        var enemy = body.Need<Enemy>();
        WaveModeConfig? waves =
            room.IsWaveBossRoom && enemy is EnemyBoss ? WaveModeManager.Instance.GetSelectedStage()?.config : null;
        if (
            !enemy.InitializeWithSpawnMultipliers(
                cell,
                waves?.bossHealthMultiplier ?? 1,
                waves?.bossAttackMultiplier ?? 1
            )
        )
        {
            Pool.Return(body);
            return null;
        }
        enemy.enemyData = entry;
        enemy.SetLootObjectKey(record.RngObjectKey);
        enemy.isSummonedEnemy = room.Records.HasPaid(record.RngObjectKey);
        if (mayBeElite)
            RollElite(enemy, room, cell, Enemy.GetEliteSpawnChance(room.roomData));
        return enemy;
    }

    /// <summary>Places one more enemy anywhere in the room. Null when there is no room for one of that size.</summary>
    public static Enemy? MakeAnywhere(EnemyType kind, RoomController room)
    {
        List<GridTile> tiles = room.GetWalkableGridTiles();
        Game.Of<IChance>().Shuffle(tiles);
        foreach (GridTile tile in tiles)
            if (
                tile.ThisGrid is { } cell
                && FreeCells.IsFree(cell)
                && Make(new((int)kind, cell.vector3Pos, null), room, mayBeElite: false) is { } enemy
            )
                return enemy;
        return null;
    }

    /// <summary>Karma can turn all enemies into elites, however they came into the room.</summary>
    public static void ForceElite(Enemy enemy, RoomController room)
    {
        if (
            enemy.HealthSystem.Faction == Faction.Enemy
            && KarmaManager.Instance.ShouldForceEliteSpawn(room.roomData.floor)
        )
            RollElite(enemy, room, enemy.ThisGrid ?? enemy.SpawnGrid, chance: 1);
    }

    static List<CharacterSpawnData> Choose(RoomController room)
    {
        List<CharacterSpawnData> records = room.EnemySpawnDatas;
        StageManager stage = StageManager.Instance;
        int extra = Math.Max(0, stage.GetStageSetting(stage.GetActiveStageType())?.extraEnemySpawnCount ?? 0);
        int count = HeldBackBoss.IsOneFight(room)
            ? 1
            : extra
                + RoomRngKeyUtility
                    .CreateDeterministicRoomRandom(room.roomData, "enemy_spawn_count")
                    .Next(room.fewestFoes, room.mostFoes + 1);
        IChance shuffle = RoomRngKeyUtility.CreateDeterministicRoomRandom(room.roomData, "enemy_spawn_shuffle");
        CharacterSpawnData[] order = [.. records];
        for (int left = order.Length; left >= 2; left--)
        {
            int other = shuffle.Next(0, left);
            (order[other], order[left - 1]) = (order[left - 1], order[other]);
        }
        var chosen = new List<CharacterSpawnData>();
        bool hasTotem = false;
        foreach (CharacterSpawnData record in order)
        {
            if (chosen.Count == count)
                break;
            bool isTotem = record.SpawnID == (int)EnemyType.MonsterTotem;
            if (isTotem && hasTotem)
                continue;
            hasTotem |= isTotem;
            chosen.Add(record);
        }
        return chosen;
    }

    /// <summary>
    /// The first random number decides whether the enemy is an elite, and the next ones of which kind. So an enemy that
    /// karma has made an elite is of the same kind that it would have been by chance.
    /// </summary>
    static void RollElite(Enemy enemy, RoomController room, Grid? cell, double chance)
    {
        if (enemy is EnemyBoss || enemy.IsElite || cell is null)
            return;
        IChance luck = RoomRngKeyUtility.CreateDeterministicTileRandom(
            room.roomData,
            $"elite_{(int)enemy.enemyType}",
            cell.pos
        );
        if (luck.NextDouble() < chance)
            enemy.ActivateElite(luck);
    }
}
