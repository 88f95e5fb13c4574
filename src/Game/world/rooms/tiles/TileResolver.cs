using System.Numerics;
using Engine;

/// <summary>
/// Turns what a room's picture names into what stands there. Most of it depends on the stage; whatever chance decides
/// is the same each time that this run builds the room.
/// </summary>
public static class TileResolver
{
    public static void CreateObjectFromTile(Template? tile, Grid? targetGrid, RoomController room)
    {
        if (tile is null || targetGrid is not { } cell)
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

    /// <summary>
    /// Places what hides there, if anything. Enemies that hide need not fall for the room to be clear.
    /// </summary>
    internal static void PlaceHidden(SecretRoomObjectSpawner spawner, Grid cell, RoomController room)
    {
        if (
            !spawner.TryGetRandomPrefab(
                out Template? hidden,
                RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "secret_object_pick", cell.pos)
            )
        )
            return;
        EnemyData? kind = null;
        if (hidden.Get<EnemySpawner>() is not null)
        {
            kind = FoeChoice.Pick("secret_enemy_pick", cell, room);
            if (kind is null)
                return;
        }
        // An enemy that hid here was met when its corner was found.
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

    /// <summary>Puts a thing from the pool onto its cell, below its room.</summary>
    internal static SceneObject PlacePooled(Template template, Grid cell, RoomController room)
    {
        SceneObject thing = Pool.GetIn(template, room.Object);
        thing.LocalPosition = PlaceIn(room, cell);
        InitializeGridComponents(thing, cell, room);
        return thing;
    }

    /// <summary>Puts a copy onto the cell that belongs to the room, and goes with it.</summary>
    internal static void PlaceCopy(Template template, Grid cell, RoomController room) =>
        InitializeGridComponents(template.Copy(room.Object, PlaceIn(room, cell)), cell, room);

    /// <summary>A secret room belongs to the floor from which it was entered.</summary>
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

    /// <summary>Bosses wait for the hero; all others stand there already.</summary>
    static void PlaceEnemy(Enemy sample, Grid cell, RoomController room)
    {
        if (room.IsCleared || DataManager.Instance.EnemyDB.GetEnemyByID((int)sample.enemyType) is not { } kind)
            return;
        if (sample is EnemyBoss)
            FoeChoice.Expect(kind, "boss", cell, room);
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

    /// <summary>The teacher is the room's own, and goes with its death.</summary>
    static void PlaceTeacher(Template tile, Grid cell, RoomController room)
    {
        SceneObject body = tile.Copy(room.Object, PlaceIn(room, cell));
        var enemy = body.Need<TutorialGhoul>();
        if (DataManager.Instance.EnemyDB.GetEnemyByID((int)enemy.enemyType) is not { } kind || !enemy.Initialize(cell))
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
}
