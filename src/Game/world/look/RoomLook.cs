using Engine;

/// <summary>Lays the pictures of a room: a floor whose steps can be counted, what it was built into, lamps, a door and the light of the place.</summary>
public sealed class RoomLook : Component
{
    /// <summary>Over the walls, under all that belongs to the room.</summary>
    const int OutsideOrder = -3;
    const float OutsideLit = 0.85f, FootInCell = -0.32f;

    public required PlaceLook place;
    public required Template torch, door;
    public required Picture shadeFar, shadeSide;

    SceneObject? _things;

    /// <summary>From cell (0, 0) at the lower left. What lay there before is taken away.</summary>
    public void Lay(int columns, int rows)
    {
        _things?.Destroy();
        _things = new SceneObject("Things", Object);
        Game.Drawing.Dark = place.dark;
        var around = new RoomSurroundings(columns, rows, place.neighbours);
        if (place.thicket.Length > 0) Thicket.Grow(_things, place, around);
        else
        {
            Masonry.Build(_things, place, around, shadeFar, shadeSide);
            Furnish(around);
        }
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

    SceneObject Hang(Template thing, Picture picture, float x, float y)
    {
        SceneObject hung = thing.Copy(_things, new(x, y));
        if (hung.GetInChildren<Sprite>() is { } sprite) sprite.picture = picture;
        return hung;
    }

    /// <summary>Upper rows first, so that lower ones cover them.</summary>
    void Furnish(RoomSurroundings around)
    {
        for (int i = 0; i < around.Neighbours.Count; i++)
        {
            (Neighbour kind, int x, int top, int columns) = around.Neighbours[i];
            for (int column = 0; column < columns; column++) Put(kind.wall, column, x, top + 0.55f);
            for (int row = 0; row < kind.floor.Length; row++)
                for (int column = 0; column < columns; column++) Put(kind.floor[row], column, x, top - row + FootInCell);
            Color light = place.moonlight[i % place.moonlight.Length];
            new SceneObject("Moonlight", _things) { LocalPosition = new(x + (columns - 1) / 2f, top - kind.floor.Length / 2f) }.Add(new RoomLight { color = light, radius = 5.5f, strength = 0.38f });
        }
    }

    void Put(string letters, int column, int x, float y)
    {
        if (place.furniture.TryGetValue(letters[column % letters.Length].ToString(), out Picture? picture))
            new SceneObject(picture.Name, _things) { LocalPosition = new(x + column, y) }.Add(new Sprite { picture = picture, tint = place.dim, lit = OutsideLit, order = OutsideOrder });
    }
}
