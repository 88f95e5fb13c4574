/// <summary>Finds the way on for bots.</summary>
static class WaysOn
{
    /// <summary>Where to leave the room: a golden elevator if there is one, otherwise the way down.</summary>
    /// <param name="seeksElevator">False for somebody who has looked for a way to it in vain.</param>
    public static Grid? Exit(RoomController room, bool seeksElevator = true) =>
        room
            .portals.Where(way =>
                way is { IsAlive: true, IsOpen: true, ThisGrid: not null } && !room.IsClosedSecretZone(way.ThisGrid)
            )
            .MaxBy(way => way.Type == PortalType.ToSpecificFloor == seeksElevator)
            ?.ThisGrid;

    /// <summary>Breaks the walls around each golden elevator.</summary>
    public static void BreakIn(RoomController room)
    {
        const int Thickness = 2;
        foreach (Portal way in room.portals)
            if (
                way is { IsAlive: true, Type: PortalType.ToSpecificFloor, ThisGrid: { } cell }
                && room.IsClosedSecretZone(cell)
            )
                for (int x = -Thickness; x <= Thickness; x++)
                for (int y = -Thickness; y <= Thickness; y++)
                    if (GridRepository.Instance.GetGridAt(cell.x + x, cell.y + y)?.GridEntity is Wall wall)
                        wall.BreakObstacle();
    }
}
