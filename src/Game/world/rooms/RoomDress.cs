using System.Numerics;
using Engine;

/// <summary>Gives a room the look of its stage, with a door above each portal that lies in a wall.</summary>
static class RoomDress
{
    const int FloorsOfVein = 3;

    public static void Put(RoomLook look, RoomPlan plan, RoomController controller)
    {
        Room room = controller.roomData;
        var ground = new Ground(room);
        // The look covers only the cells inside the walls, so its (0, 0) is another cell than the plan's: "least".
        Vector2Int least = new(plan.Columns, plan.Rows),
            most = default;
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            if (ground.IsInside(x, y))
            {
                least = new(Math.Min(least.x, x), Math.Min(least.y, y));
                most = new(Math.Max(most.x, x), Math.Max(most.y, y));
            }
        var doors = new List<(Vector2, Portal?)>();
        foreach (Portal portal in controller.portals)
        {
            if (portal.ThisGrid is not { } cell)
                continue;
            Vector2Int at = cell.pos - room.gridPosition;
            if (ground.IsDoor(at.x, at.y))
                doors.Add((new(at.x - least.x, at.y - least.y), portal));
        }
        if (DataManager.Instance.TileThemeDB.GetPlace(controller.GetEffectiveStageType(), room.roomType) is { } place)
            look.place = LookOf(place, room.roomType);
        look.Object.LocalPosition = new(least.x, least.y);
        var shape = new RoomShape(
            most.x - least.x + 1,
            most.y - least.y + 1,
            (x, y) => ground.IsInside(x + least.x, y + least.y),
            (x, y) => IsBare(plan, x + least.x, y + least.y)
        );
        look.Lay(shape, doors);
        look.unknownCorner.Copy(look.Object)
            .Need<UnknownCorners>()
            .Cover(look, shape, controller, room.gridPosition + least);
    }

    /// <summary>Only the floor is there, also on later floors of the stage. Whoever begins there leaves.</summary>
    static bool IsBare(RoomPlan plan, int x, int y)
    {
        foreach (Template tile in plan.TilesAt(x, y))
            if (
                tile.Get<ChapterTileSpawner>() is not { objectType: ThemedObjectType.Floor }
                && tile.Get<EnemySpawner>() is null
                && tile.Get<EnemyBossSpawner>() is null
                && tile.Get<PlayerSpawner>() is null
            )
                return false;
        return true;
    }

    static PlaceLook LookOf(PlaceLook place, RoomType room)
    {
        StageManager stage = StageManager.Instance;
        return room switch
        {
            RoomType.Lobby => place.AsCamp(),
            // The look of the mine changes every few floors. After the last one it begins again with the first.
            RoomType.HiddenMine => place.OnFloor(
                HiddenMineLocalState.FloorProgress / FloorsOfVein % place.stretches.Length,
                place.stretches.Length
            ),
            _ => place.OnFloor(stage.CurrentFloorIndex, stage.GetActiveFloorCount()),
        };
    }

    /// <summary>Tells the cells of a room apart. They count as in its plan.</summary>
    sealed class Ground(Room room)
    {
        /// <summary>
        /// A portal lies here with walls around it, so that a door belongs above it. It would give away an elevator.
        /// </summary>
        public bool IsDoor(int x, int y) =>
            !HasTile(x - 1, y)
            && !HasTile(x + 1, y)
            && !HasTile(x, y + 1)
            && At(x, y) is { IsDoorway: true } cell
            && !cell.GridCovers.Any(static way => way is Portal { Type: PortalType.ToSpecificFloor });

        public bool IsInside(int x, int y) => HasTile(x, y) && !IsDoor(x, y);

        bool HasTile(int x, int y) => At(x, y)?.GridTile is not null;

        Grid? At(int x, int y) =>
            GridRepository.Instance.GetGridAt(room.GridContext, room.gridPosition + new Vector2Int(x, y));
    }
}
