using Engine;

/// <summary>Lays the pictures of a room: a floor whose steps can be counted, walls around it, lamps, a door and the light of the place.</summary>
public sealed class RoomLook : Component
{
    /// <summary>Cells around a room that a camera over the hero can still see.</summary>
    const int CellsBeyond = 8;

    public required TileLayer ground, walls;
    public required PlaceLook place;
    public required Template torch, door;

    SceneObject? _things;

    /// <summary>From cell (0, 0) at the lower left. What lay there before is taken away.</summary>
    public void Lay(int columns, int rows)
    {
        ground.Clear();
        walls.Clear();
        _things?.Destroy();
        _things = new SceneObject("Things", Object);
        Game.Drawing.Dark = place.dark;
        for (int x = 0; x < columns; x++)
        {
            for (int y = 0; y < rows; y++) ground.Set(x, y, Floor(x, y), (x + y) % 2 == 0 ? Color.White : new Color(0.94f, 0.94f, 0.94f));
            walls.Set(x, rows, place.wall);
            ground.Set(x, -1, place.edgeNear);
        }
        for (int y = 0; y <= rows + 1; y++)
        {
            ground.Set(-1, y, place.edge);
            ground.Set(columns, y, place.edge, mirror: true);
        }
        ground.Set(-1, -1, place.corner);
        ground.Set(columns, -1, place.corner, mirror: true);
        LayBeyond(columns, rows);

        float middle = (columns - 1) / 2f;
        Hang(door, place.doorClosed, middle, rows - 0.5f);
        foreach (float side in new[] { -2.3f, 2.3f })
            if (Hang(torch, place.lamp, middle + side, rows + 0.1f).GetInChildren<RoomLight>() is { } light) light.color = place.torch;
        new SceneObject("Motes", _things) { LocalPosition = new(middle, rows / 2f) }.Add(new Particles { effect = place.motes, order = 10003 });
    }

    /// <summary>The light that the hero carries takes the colour of the place.</summary>
    public void Welcome(SceneObject hero)
    {
        if (hero.GetInChildren<RoomLight>() is { } light) light.color = place.hero;
    }

    /// <summary>What the room was built into: it fades into the dark, so that the picture has no edge.</summary>
    void LayBeyond(int columns, int rows)
    {
        for (int x = -1 - CellsBeyond; x <= columns + CellsBeyond; x++)
            for (int y = -1 - CellsBeyond; y <= rows + 1 + CellsBeyond; y++)
            {
                int away = Math.Max(Math.Max(-1 - x, x - columns), Math.Max(-1 - y, y - rows - (x < 0 || x >= columns ? 1 : 0)));
                if (away > 0) ground.Set(x, y, Floor(x, y), place.beyond.WithAlpha(MathF.Pow(0.7f, away)));
            }
    }

    SceneObject Hang(Template thing, Picture picture, float x, float y)
    {
        SceneObject hung = thing.Copy(_things, new(x, y));
        if (hung.GetInChildren<Sprite>() is { } sprite) sprite.picture = picture;
        return hung;
    }

    /// <summary>Mostly plain, and the same for the same cell each time.</summary>
    Picture Floor(int x, int y)
    {
        uint mixed = (uint)(x * 73856093 ^ y * 19349663) * 2654435761;
        return place.Floor((int)((mixed >> 16) % 20));
    }
}
