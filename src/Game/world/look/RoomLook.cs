using Engine;

/// <summary>Lays the pictures of a room: a floor whose steps can be counted, walls around it, torches and a door.</summary>
public sealed class RoomLook : Component
{
    public required TileLayer ground, walls;
    public required Picture[] floors;
    public required Picture wall, edge, edgeNear, corner;
    public required Template torch, door;

    /// <summary>From cell (0, 0) at the lower left.</summary>
    public void Lay(int columns, int rows)
    {
        ground.Clear();
        walls.Clear();
        for (int x = 0; x < columns; x++)
        {
            for (int y = 0; y < rows; y++) ground.Set(x, y, Floor(x, y), (x + y) % 2 == 0 ? Color.White : new Color(0.94f, 0.94f, 0.94f));
            walls.Set(x, rows, wall);
            ground.Set(x, -1, edgeNear);
        }
        for (int y = 0; y <= rows + 1; y++)
        {
            ground.Set(-1, y, edge);
            ground.Set(columns, y, edge, mirror: true);
        }
        ground.Set(-1, -1, corner);
        ground.Set(columns, -1, corner, mirror: true);
        float middle = (columns - 1) / 2f;
        door.Copy(Object, new(middle, rows - 0.5f));
        torch.Copy(Object, new(middle - 2.3f, rows + 0.1f));
        torch.Copy(Object, new(middle + 2.3f, rows + 0.1f));
    }

    /// <summary>Mostly plain, and the same for the same cell each time.</summary>
    Picture Floor(int x, int y)
    {
        uint mixed = (uint)(x * 73856093 ^ y * 19349663) * 2654435761;
        int kind = ((mixed >> 16) % 20) switch { < 10 => 0, < 16 => 1, < 18 => 2, _ => 3 };
        return floors[kind % floors.Length];
    }
}
