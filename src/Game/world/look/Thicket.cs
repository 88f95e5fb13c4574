using Engine;

/// <summary>
/// The surroundings of a room under the open sky: the ground goes on, and trees stand so close that nobody gets
/// through.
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
            if (PlantOn(place, around, x, y) is { } plant)
                trees.Set(x, y, plant, place.dim, mirror: (x & 2) == 0);
        }
    }

    /// <summary>The tree or low plant that grows on a cell outside the room; null for none.</summary>
    static Picture? PlantOn(PlaceLook place, RoomSurroundings around, int x, int y)
    {
        Picture tree = place.thicket[0],
            lowPlant = place.thicket[^1];
        // Just below the room trees would hide the fighters, so only low plants grow there.
        if (around.IsPlayed(x, y + 1) || around.IsPlayed(x, y + 2))
            return x % 2 == 0 && y % 2 != 0 ? lowPlant : null;
        if ((x + y) % 2 != 0 || IsNear(around, x, y))
            return null;
        // Now and then a low plant stands among the trees.
        return (x * 5 + y * 3 & 7) != 0 ? tree : lowPlant;
    }

    /// <summary>
    /// A tree here would cover a part of the room: it is two cells wide and reaches to the right of its cell. Only on
    /// the left and right of the room may its leaves hang over the edge.
    /// </summary>
    static bool IsNear(RoomSurroundings around, int x, int y) =>
        x >= 0 && (around.IsPlayed(x + 1, y) || around.IsPlayed(x, y - 1) || around.IsPlayed(x + 1, y - 1));
}
