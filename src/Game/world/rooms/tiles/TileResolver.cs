using System.Numerics;
using Engine;

/// <summary>
/// Places what the plan of a room names for a cell. Random choices come out the same each time that one run builds the
/// room.
/// </summary>
public static class TileResolver
{
    /// <param name="tile">Without one the cell stays as it is.</param>
    public static void CreateObjectFromTile(Template? tile, Grid cell, RoomController room)
    {
        if (tile is null)
            return;
        if (tile.Get<ITileMark>() is { } mark)
            mark.Place(cell, room);
        else if (tile.Get<TutorialGhoul>() is not null)
            PlaceTeacher(tile, cell, room);
        else if (tile.Get<Enemy>() is { } enemy)
            PlaceEnemy(enemy, cell, room);
        else if (tile.Get<Player>() is { } hero)
            room.PlayerSpawnDatas.Add(new((int)hero.playerType, cell.vector3Pos, null));
        else
            PlaceCopy(tile, cell, room);
    }

    /// <summary>
    /// Places a new thing on its cell and registers it with its room. If the cell refuses it, it is destroyed.
    /// </summary>
    public static void InitializeGridComponents(SceneObject thing, Grid cell, RoomController room)
    {
        if (thing.Get<GridTile>() is { } tile && tile.Initialize(cell))
            room.RegisterGridTile(tile);
        if (thing.Get<GridCover>() is { } cover && !TryLay(cover, cell, room))
        {
            thing.Destroy();
            return;
        }
        // An attachment hangs on what was placed before it, and goes by itself when there is nothing.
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

    /// <summary>Places the hidden thing or enemy, if chance gives one.</summary>
    internal static void PlaceHidden(SecretRoomObjectSpawner spawner, Grid cell, RoomController room)
    {
        if (
            !spawner.TryGetRandomPrefab(
                out Template? hidden,
                RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "secret_object_pick", cell.pos)
            )
        )
            return;
        if (hidden.Get<EnemySpawner>() is not null)
        {
            if (FoeChoice.Pick("secret_enemy_pick", cell, room) is { } kind)
                PlaceHiddenEnemy(kind.prefab, kind, cell, room);
        }
        else if (hidden.Get<Enemy>() is not null)
            PlaceHiddenEnemy(hidden, null, cell, room);
        else
            PlacePooled(hidden, cell, room);
    }

    /// <summary>Places a thing from the pool.</summary>
    internal static SceneObject PlacePooled(Template template, Grid cell, RoomController room)
    {
        SceneObject thing = Pool.GetIn(template, room.Object);
        thing.LocalPosition = PlaceIn(room, cell);
        InitializeGridComponents(thing, cell, room);
        return thing;
    }

    /// <summary>Places a new copy, which belongs to the room and is destroyed with it.</summary>
    internal static void PlaceCopy(Template template, Grid cell, RoomController room) =>
        InitializeGridComponents(template.Copy(room.Object, PlaceIn(room, cell)), cell, room);

    /// <summary>The room can be cleared without killing a hidden enemy.</summary>
    /// <param name="kind">Null for an enemy whose template says it.</param>
    static void PlaceHiddenEnemy(Template template, EnemyData? kind, Grid cell, RoomController room)
    {
        EnemyType type = template.Need<Enemy>().enemyType;
        string key = RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "enemy", cell.vector3Pos, (int)type);
        if (room.Records.HasFallen(key))
            return;
        SceneObject body = PlacePooled(template, cell, room);
        var enemy = body.Need<Enemy>();
        if (!enemy.Initialize(cell))
        {
            Pool.Return(body);
            return;
        }
        enemy.enemyData = kind ?? enemy.entry;
        enemy.SpawnSource = SpawnSource.SecretRoom;
        enemy.SetLootObjectKey(key);
        room.RegisterSpawnedEnemy(enemy, countTowardsClear: false);
    }

    /// <summary>A secret room counts as part of the floor from which it was entered.</summary>
    static bool IsOnLastFloor(RoomController room) =>
        StageManager.Instance.IsLastFloor(
            StageManager.Instance.GetSecretRoom(room.Type) == room.roomData
                ? SaveLoadDataManager.Instance.CurrentFloorInStage
                : room.roomData.RoomIndex
        );

    static Vector2 PlaceIn(RoomController room, Grid cell) => new Vector2(cell.x, cell.y) - room.Object.Position;

    static bool TryLay(GridCover cover, Grid cell, RoomController room)
    {
        if (HasCoverLike(cover, cell) || !cover.Initialize(cell))
            return false;
        room.RegisterGridCover(cover);
        if (cover is Portal way)
            way.PortalInitialize(IsOnLastFloor(room) ? PortalType.ToNextStage : PortalType.ToNextFloor);
        return true;
    }

    static bool HasCoverLike(GridCover cover, Grid cell)
    {
        foreach (GridCover other in cell.GridCovers)
            if (other.IsAlive && other.GetType() == cover.GetType())
                return true;
        return false;
    }

    /// <summary>A boss appears when the hero enters; other enemies are there from the start.</summary>
    static void PlaceEnemy(Enemy sample, Grid cell, RoomController room)
    {
        if (room.IsCleared)
            return;
        EnemyData kind = RecordOf(sample);
        if (sample is EnemyBoss)
        {
            FoeChoice.Expect(kind, "boss", cell, room);
            return;
        }
        string key = RoomRngKeyUtility.BuildSpawnObjectKey(
            room.roomData,
            "enemy",
            cell.vector3Pos,
            (int)kind.enemyType
        );
        if (
            !room.Records.HasFallen(key)
            && FoeChoice.Make(new((int)kind.enemyType, cell.vector3Pos, key), room) is { } enemy
        )
            room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }

    /// <summary>Each kind of enemy has a record.</summary>
    static EnemyData RecordOf(Enemy enemy) => DataManager.Instance.EnemyDB.GetEnemyByID((int)enemy.enemyType)!;

    /// <summary>Places the enemy of a lesson. It isn't from the pool, so it is gone for good when it dies.</summary>
    static void PlaceTeacher(Template tile, Grid cell, RoomController room)
    {
        SceneObject body = tile.Copy(room.Object, PlaceIn(room, cell));
        var enemy = body.Need<TutorialGhoul>();
        if (!enemy.Initialize(cell))
        {
            body.Destroy();
            return;
        }
        EnemyData kind = RecordOf(enemy);
        enemy.enemyData = kind;
        enemy.SetLootObjectKey(
            RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "enemy", cell.vector3Pos, (int)kind.enemyType)
        );
        room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }
}
