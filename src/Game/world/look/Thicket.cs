using Engine;

/// <summary>
/// What grows around a room under the open sky: ground that goes on, and trees so close that nobody gets through.
/// </summary>
public static class Thicket
{
    public static void Grow(SceneObject below, PlaceLook place, RoomSurroundings around)
    {
        TileLayer ground = new SceneObject("Floor", below).Add(new TileLayer { order = RoomLayers.Floor });
        TileLayer fence = new SceneObject("Wall", below).Add(new TileLayer { order = RoomLayers.Wall });
        TileLayer trees = new SceneObject("Trees", below).Add(new TileLayer { order = RoomLayers.Edges, lit = 0.8f });
        // Upper rows first, so that lower ones cover them.
        for (int y = around.Top; y >= around.Bottom; y--)
        for (int x = around.Left; x <= around.Right; x++)
        {
            bool isPlayed = around.IsPlayed(x, y);
            ground.Set(
                x,
                y,
                PlaceLook.Pick(place.floors, x, y),
                RoomSurroundings.Shade(x, y) * Color.Mix(Color.White, place.dim, Math.Min(1, around.Away(x, y) / 4f))
            );
            if (isPlayed)
                continue;
            if (around.IsPlayed(x, y - 1))
                fence.Set(x, y, place.wall);
            // In the row below the room only low things, or their tops would hide who fights there.
            bool isLow = around.IsPlayed(x, y + 1) || around.IsPlayed(x, y + 2);
            bool isGrown = isLow ? x % 2 == 0 && y % 2 != 0 : (x + y) % 2 == 0 && !IsNear(around, x, y);
            if (!isGrown)
                continue;
            // Here and there a low plant stands among the tall ones, too.
            bool isTall = !isLow && (x * 5 + y * 3 & 7) != 0;
            trees.Set(x, y, isTall ? place.thicket[0] : place.thicket[^1], place.dim, mirror: (x & 2) == 0);
        }
    }

    /// <summary>
    /// A tree is two cells wide and grows to the right of its cell's lower left corner. To both sides of the room its
    /// leaves may hang over the edge.
    /// </summary>
    static bool IsNear(RoomSurroundings around, int x, int y) =>
        x >= 0 && (around.IsPlayed(x + 1, y) || around.IsPlayed(x, y - 1) || around.IsPlayed(x + 1, y - 1));
}
