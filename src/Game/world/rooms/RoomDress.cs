using System.Numerics;

/// <summary>Gives a room the look of its stage, with a door above each portal that lies in a wall.</summary>
static class RoomDress
{
    const int FloorsOfVein = 3;

    public static void Put(RoomLook look, RoomPlan plan, RoomController controller)
    {
        Room room = controller.roomData;
        // The look covers only the cells with ground, without those of the doors. So its (0, 0) is another cell than
        // the plan's: the one at "least".
        Vector2Int least = new(plan.Columns, plan.Rows),
            most = default;
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            if (IsInside(x, y))
            {
                least = new(Math.Min(least.x, x), Math.Min(least.y, y));
                most = new(Math.Max(most.x, x), Math.Max(most.y, y));
            }
        var ways = new List<(Vector2, Portal?)>();
        foreach (Portal portal in controller.portals)
            if (portal.ThisGrid is { } cell && cell.pos - room.gridPosition is var at && IsWayOut(at.x, at.y))
                ways.Add((new(at.x - least.x, at.y - least.y), portal));
        if (DataManager.Instance.TileThemeDB.GetPlace(controller.GetEffectiveStageType(), room.roomType) is { } place)
            look.place = LookOf(place, room.roomType);
        look.Object.LocalPosition = new(least.x, least.y);
        var shape = new RoomShape(most.x - least.x + 1, most.y - least.y + 1, (x, y) =>
            IsInside(x + least.x, y + least.y)
        );
        look.Lay(shape, ways);
        look.unknownCorner.Copy(look.Object)
            .Need<UnknownCorners>()
            .Cover(look, shape, controller, room.gridPosition + least);

        Grid? At(int x, int y) =>
            GridRepository.Instance.GetGridAt(room.GridContext, room.gridPosition + new Vector2Int(x, y));
        bool HasGround(int x, int y) => At(x, y)?.GridTile is not null;
        bool IsWayOut(int x, int y) =>
            !HasGround(x - 1, y) && !HasGround(x + 1, y) && !HasGround(x, y + 1) && At(x, y) is { IsDoorway: true };
        bool IsInside(int x, int y) => HasGround(x, y) && !IsWayOut(x, y);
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
}
