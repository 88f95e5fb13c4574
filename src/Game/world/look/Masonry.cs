using Engine;

/// <summary>
/// Walls as one mass out of which a room and its neighbours are cut. Faces, rims and shadows follow from what lies
/// beside what.
/// </summary>
public sealed class Masonry
{
    readonly SceneObject _below;
    readonly PlaceLook _place;
    readonly RoomSurroundings _plan;
    readonly Dictionary<string, TileLayer> _layers = [];
    int _above;

    Masonry(SceneObject below, PlaceLook place, RoomSurroundings plan)
    {
        _below = below;
        _place = place;
        _plan = plan;
    }

    public static void Build(
        SceneObject below,
        PlaceLook place,
        RoomSurroundings plan,
        Picture shadeFar,
        Picture shadeSide
    )
    {
        var masonry = new Masonry(below, place, plan);
        for (int x = plan.Left; x <= plan.Right; x++)
        for (int y = plan.Bottom; y <= plan.Top; y++)
            if (plan.IsMass(x, y))
                masonry.LayMass(x, y);
            else
                masonry.LayFloor(x, y, shadeFar, shadeSide);
    }

    /// <summary>Solid wall over corners of a finished room, as if they had never been cut out.</summary>
    /// <param name="plan">The room without them.</param>
    public static void Cover(SceneObject below, PlaceLook place, RoomSurroundings plan, IEnumerable<Vector2Int> corners)
    {
        var masonry = new Masonry(below, place, plan) { _above = RoomLayers.WallsAgain };
        // The masonry that was built around such a corner shows its edges, and the wall below reaches up to it.
        foreach (Vector2Int cell in corners)
            for (int x = cell.x - 1; x <= cell.x + 1; x++)
            for (int y = cell.y - 2; y <= cell.y + 2; y++)
                if (plan.IsMass(x, y))
                    masonry.LayMass(x, y);
    }

    void LayFloor(int x, int y, Picture shadeFar, Picture shadeSide)
    {
        Set(
            "Floor",
            RoomLayers.Floor,
            x,
            y,
            PlaceLook.Pick(_place.floors, x, y),
            RoomSurroundings.Shade(x, y) * Light(x, y)
        );
        if (_plan.IsMass(x, y + 1))
            Set("ShadeFar", RoomLayers.ShadeFar, x, y, shadeFar, Color.White);
        if (_plan.IsMass(x - 1, y))
            Set("ShadeLeft", RoomLayers.ShadeLeft, x, y, shadeSide, Color.White);
        if (_plan.IsMass(x + 1, y))
            Set("ShadeRight", RoomLayers.ShadeRight, x, y, shadeSide, Color.White.WithAlpha(0.45f), mirror: true);
    }

    void LayMass(int x, int y)
    {
        // The top of a thin wall is stone: between its rims dark mass would look like a hole.
        if (HeightOf(x, y) == 2 && !_plan.IsMass(x, y + 1))
            Set("Mass", RoomLayers.Mass, x, y, _place.floors[0], Light(x, y + 1));
        else
            Set("Mass", RoomLayers.Mass, x, y, PlaceLook.Pick(_place.mass, x, y), _place.massDye);
        if (!_plan.IsMass(x, y + 1))
            Set("RimNear", RoomLayers.RimNear, x, y, _place.rimNear, Light(x, y + 1));
        // A wall is one and a half cells high: its upper half lies on the next row.
        if (HeightOf(x, y) == 1)
        {
            Set("Wall", RoomLayers.Wall, x, y, _place.wall, Light(x, y - 1));
            return;
        }
        for (int side = -1; side <= 1; side += 2)
        {
            if (!_plan.IsMass(x + side, y))
                Set("Rim" + side, RoomLayers.RimBeside, x, y, _place.rim, Light(x + side, y), side < 0);
            else if (HeightOf(x + side, y) == 1)
                Set("Rim" + side, RoomLayers.RimBeside, x, y, _place.rim, Light(x + side, y - 1), side < 0);
            else if (_plan.IsMass(x, y + 1) && !_plan.IsMass(x + side, y + 1))
                Set("CornerNear" + side, RoomLayers.Edges, x, y, _place.cornerNear, Light(x + side, y + 1), side < 0);
            if (HeightOf(x, y) != 2 && HeightOf(x + side, y) == 2)
                Set("CornerFar" + side, RoomLayers.Edges, x, y, _place.cornerFar, Light(x + side, y - 2), side < 0);
        }
        if (HeightOf(x, y) == 2)
            Set("RimFar", RoomLayers.Edges, x, y, _place.rimFar, Light(x, y - 2));
    }

    /// <summary>1 where the face of a wall stands, 2 where its upper half lies, else 0.</summary>
    int HeightOf(int x, int y) =>
        !_plan.IsMass(x, y) ? 0
        : !_plan.IsMass(x, y - 1) ? 1
        : !_plan.IsMass(x, y - 2) ? 2
        : 0;

    Color Light(int x, int y) => _plan.IsPlayed(x, y) ? Color.White : _place.dim;

    void Set(string name, int order, int x, int y, Picture picture, Color tint, bool mirror = false)
    {
        if (!_layers.TryGetValue(name, out TileLayer? layer))
        {
            layer = new SceneObject(name, _below).Add(new TileLayer { order = order + _above });
            _layers.Add(name, layer);
        }
        layer.Set(x, y, picture, tint, mirror);
    }
}
