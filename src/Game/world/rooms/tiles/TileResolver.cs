using System.Numerics;
using Engine;

/// <summary>
/// Turns what a room's picture names into what stands there. Most of it depends on the stage; whatever chance decides
/// is the same each time that this run builds the room.
/// </summary>
public static class TileResolver
{
    /// <summary>The first mark that its template carries decides.</summary>
    public static void CreateObjectFromTile(Template? tile, Grid? targetGrid, RoomController room)
    {
        if (tile is null || targetGrid is not { } cell)
            return;
        if (tile.Get<AlterSpawner>() is { } altar)
            PlaceAltar(altar, cell, room);
        else if (tile.Get<ChapterTileSpawner>() is { } piece)
            ThemedPiece.Place(piece.objectType, cell, room);
        else if (tile.Get<ChapterGridFeatureSpawner>() is { } feature)
            PlaceFeature(feature.gridFeatureType, cell, room);
        else if (tile.Get<SecretRoomObjectSpawner>() is { } spawner)
            room.Hide(spawner, cell);
        else if (tile.Get<EnemySpawner>() is not null)
            AddEnemy(cell, room);
        else if (tile.Get<EnemyBossSpawner>() is not null)
            AddBoss(cell, room);
        else if (tile.Get<TutorialGhoul>() is not null)
            PlaceTeacher(tile, cell, room);
        else if (tile.Get<Enemy>() is { } enemy)
        {
            if (!room.IsCleared)
                PlaceEnemy(enemy, cell, room);
        }
        else if (tile.Get<ItemSpawner>() is { } item)
            PlaceItem(item.itemToSpawn, cell, room);
        else if (tile.Get<PlayerSpawner>() is not null)
            AddHero(GameManager.Instance.currentPlayerType, cell, room);
        else if (tile.Get<Player>() is { } hero)
            AddHero(hero.playerType, cell, room);
        else if (tile.Get<TutorialTileSpawner>() is { } lesson)
            PlaceLesson(lesson, cell, room);
        else if (tile.Get<TutorialEffectTrigger>() is { } light)
            TutorialManager.Instance.RegisterTriggerLocation(light.triggerType, cell.vector3Pos, light.effectType);
        else
            InitializeGridComponents(tile.Copy(room.Object, PlaceIn(room, cell)), cell, room);
    }

    /// <summary>
    /// Puts a thing that was just made on its cell and into its room. One that finds no place is destroyed.
    /// </summary>
    public static void InitializeGridComponents(SceneObject thing, Grid cell, RoomController room)
    {
        if (thing.Get<GridTile>() is { } tile && tile.Initialize(cell))
            room.RegisterGridTile(tile);
        if (thing.Get<GridCover>() is { } cover)
        {
            if (HasCoverLike(cover, cell) || !cover.Initialize(cell))
            {
                thing.Destroy();
                return;
            }
            room.RegisterGridCover(cover);
            if (cover is Portal way)
                way.PortalInitialize(IsOnLastFloor(room) ? PortalType.ToNextStage : PortalType.ToNextFloor);
        }
        // It hangs on what was placed before it, and goes by itself when there is nothing.
        if (thing.Get<GridAttachment>() is { } attachment)
        {
            Vector2Int aside = DirUtil.ToOffset(attachment.spawnOffset);
            thing.LocalPosition += new Vector2(aside.x, aside.y);
            attachment.Initialize(cell);
        }
        if (thing.Get<GridFeature>() is not { } feature)
            return;
        if (feature.Initialize(cell))
            room.RegisterGridFeature(feature);
        else
            thing.Destroy();
    }

    /// <summary>What is hidden there, if anything. Enemies that hide need not fall for the room to be clear.</summary>
    internal static void PlaceHidden(SecretRoomObjectSpawner spawner, Grid cell, RoomController room)
    {
        if (
            !spawner.TryGetRandomPrefab(
                out Template? hidden,
                RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "secret_object_pick", cell.pos)
            )
        )
            return;
        EnemyData? kind = hidden.Get<EnemySpawner>() is null ? null : PickEnemy("secret_enemy_pick", cell, room);
        if (hidden.Get<EnemySpawner>() is not null && kind is null)
            return;
        // Whoever hid there was met when its corner was found.
        if ((kind is not null || hidden.Get<Enemy>() is not null) && room.IsCleared && !room.IsClosedSecretZone(cell))
            return;
        SceneObject thing = PlacePooled(kind?.prefab ?? hidden, cell, room);
        if (thing.Get<Enemy>() is not { } enemy)
            return;
        if (!enemy.Initialize(cell))
        {
            Pool.Return(thing);
            return;
        }
        enemy.enemyData = kind ?? enemy.entry;
        enemy.SpawnSource = SpawnSource.SecretRoom;
        room.RegisterSpawnedEnemy(enemy, countTowardsClear: false);
    }

    /// <summary>From the pool, below its room, and on its cell.</summary>
    internal static SceneObject PlacePooled(Template template, Grid cell, RoomController room)
    {
        SceneObject thing = Pool.GetIn(template, room.Object);
        thing.LocalPosition = PlaceIn(room, cell);
        InitializeGridComponents(thing, cell, room);
        return thing;
    }

    /// <summary>A secret room belongs to the floor that it was entered from.</summary>
    static bool IsOnLastFloor(RoomController room) =>
        StageManager.Instance.IsLastFloor(
            StageManager.Instance.GetSecretRoom(room.Type) == room.roomData
                ? SaveLoadDataManager.Instance.CurrentFloorInStage
                : room.roomData.RoomIndex
        );

    static Vector2 PlaceIn(RoomController room, Grid cell) => new Vector2(cell.x, cell.y) - room.Object.Position;

    static bool HasCoverLike(GridCover cover, Grid cell)
    {
        foreach (GridCover other in cell.GridCovers)
            if (other.IsAlive && other.GetType() == cover.GetType())
                return true;
        return false;
    }

    static void PlaceFeature(GridFeatureType kind, Grid cell, RoomController room)
    {
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(
            room.roomData,
            $"feature_{kind}_pick",
            cell.pos
        );
        if (
            DataManager.Instance.GetFeatureDB(kind)?.PickRandomForStage(room.GetEffectiveStageType(), chance) is
            { } thing
        )
            PlacePooled(thing, cell, room);
    }

    static void PlaceAltar(AlterSpawner spawner, Grid cell, RoomController room)
    {
        if (spawner.alterPrefab is { } altar && room.ShouldSpawnAlterSpawner(spawner.spawnChance))
            InitializeGridComponents(altar.Copy(room.Object, PlaceIn(room, cell)), cell, room);
    }

    /// <summary>Bosses wait for the hero; all others stand there already.</summary>
    static void PlaceEnemy(Enemy sample, Grid cell, RoomController room)
    {
        if (DataManager.Instance.EnemyDB.GetEnemyByID((int)sample.enemyType) is not { } kind)
            return;
        if (sample is EnemyBoss)
            Add(kind, "boss", cell, room);
        else if (
            FoeChoice.Make(
                new(
                    (int)kind.enemyType,
                    cell.vector3Pos,
                    RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "enemy", cell.vector3Pos, (int)kind.enemyType)
                ),
                room
            ) is
            { } enemy
        )
            room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }

    /// <summary>A cell on which a lesson begins, and perhaps a light that leads there.</summary>
    static void PlaceLesson(TutorialTileSpawner lesson, Grid cell, RoomController room)
    {
        var trigger = new SceneObject($"TutorialTrigger_{lesson.GetTutorialKey()}", room.Object)
        {
            LocalPosition = PlaceIn(room, cell),
        };
        trigger.Add(new TutorialTrigger { tutorialType = lesson.tutorialType, oneTimeOnly = lesson.oneTimeOnly });
        InitializeGridComponents(trigger, cell, room);
        TutorialManager.Instance.RegisterTriggerLocation(lesson.floorTriggerType, cell.vector3Pos, lesson.effectType);
    }

    /// <summary>It is the room's own, and goes with its death.</summary>
    static void PlaceTeacher(Template tile, Grid cell, RoomController room)
    {
        SceneObject body = tile.Copy(room.Object, PlaceIn(room, cell));
        if (
            body.Get<Enemy>() is not { } enemy
            || DataManager.Instance.EnemyDB.GetEnemyByID((int)enemy.enemyType) is not { } kind
            || !enemy.Initialize(cell)
        )
        {
            body.Destroy();
            return;
        }
        enemy.enemyData = kind;
        enemy.SetLootObjectKey(
            RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "enemy", cell.vector3Pos, (int)kind.enemyType)
        );
        room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }

    /// <summary>Once taken, it doesn't come back with the room.</summary>
    static void PlaceItem(Item item, Grid cell, RoomController room)
    {
        string key = RoomRngKeyUtility.BuildGridObjectKey(room.roomData, "floor_item", cell.pos);
        if (!room.IsObjectConsumed(key) && ItemEntity.Drop(item, room, cell.vector3Pos, key) is { } placed)
            placed.EnableConsumedMarkingOnPickup();
    }

    static void AddEnemy(Grid cell, RoomController room)
    {
        if (PickEnemy("enemy_pick", cell, room) is { } enemy)
            Add(enemy, "enemy", cell, room);
    }

    /// <summary>One of those that live in the stage.</summary>
    static EnemyData? PickEnemy(string roll, Grid cell, RoomController room)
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

    static void AddBoss(Grid cell, RoomController room)
    {
        if (room.IsWaveBossRoom)
        {
            if (
                WaveModeManager.Instance.GetSelectedStage() is { } level
                && DataManager.Instance.EnemyDB.GetEnemyByID((int)level.boss) is { } chosen
            )
                Add(chosen, "boss", cell, room);
            return;
        }
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "boss_pick", cell.pos);
        if (DataManager.Instance.EnemyDB.GetRandomBossForStage(room.GetEffectiveStageType(), chance) is { } boss)
            Add(boss, "boss", cell, room);
    }

    static void Add(EnemyData enemy, string source, Grid cell, RoomController room) =>
        room.EnemySpawnDatas.Add(
            new(
                (int)enemy.enemyType,
                cell.vector3Pos,
                RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, source, cell.vector3Pos, (int)enemy.enemyType)
            )
        );

    static void AddHero(PlayerType hero, Grid cell, RoomController room) =>
        room.PlayerSpawnDatas.Add(new((int)hero, cell.vector3Pos, null));
}
