using Engine;

/// <summary>
/// Draws the walls of a room. They are one solid mass, out of which the room and its neighbours are cut. Which face,
/// rim or shadow a cell gets depends only on where there is mass around it.
/// </summary>
public sealed class Masonry
{
    enum WallPart
    {
        None,
        Face,
        AboveFace,
    }

    readonly SceneObject _below;
    readonly PlaceLook _place;
    readonly RoomSurroundings _plan;
    readonly Dictionary<string, TileLayer> _layers = [];

    /// <summary>By how much all layers are drawn above their usual place.</summary>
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

    /// <summary>Draws solid wall over some corners of a finished room, as if they had never been cut out.</summary>
    /// <param name="plan">The room without these corners.</param>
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
        WallPart part = PartAt(x, y);
        bool isMassAbove = _plan.IsMass(x, y + 1);
        if (part == WallPart.Face && !isMassAbove)
        {
            LayThinWall(x, y);
            return;
        }
        // The top of a thin wall is stone: between its rims dark mass would look like a hole.
        if (part == WallPart.AboveFace && !isMassAbove)
            Set("Mass", RoomLayers.Mass, x, y, _place.floors[0], Light(x, y + 1));
        else
            Set("Mass", RoomLayers.Mass, x, y, PlaceLook.Pick(_place.mass, x, y), _place.massDye);
        if (!isMassAbove)
            Set("RimNear", RoomLayers.RimNear, x, y, _place.rimNear, Light(x, y + 1));
        if (part == WallPart.Face)
        {
            Set("Wall", RoomLayers.Wall, x, y, _place.wall, Light(x, y - 1));
            return;
        }
        LaySide(x, y, -1);
        LaySide(x, y, 1);
        if (part == WallPart.AboveFace)
            Set("RimFar", RoomLayers.Edges, x, y, _place.rimFar, Light(x, y - 2));
    }

    /// <summary>
    /// A wall of one cell between two floors. Its face is higher than that, and would end as a dark strip on the floor
    /// behind it, so it lies below all floors.
    /// </summary>
    void LayThinWall(int x, int y)
    {
        // It stands as it was where a corner beside it is covered again.
        if (_above > 0)
            return;
        Set("ThinWall", RoomLayers.ThinWall, x, y, _place.wall, Light(x, y - 1));
        Set("RimNear", RoomLayers.RimNear, x, y, _place.rimNear, Light(x, y + 1));
    }

    /// <summary>The rim or corner on one side of a cell of mass.</summary>
    /// <param name="side">-1 for the left, 1 for the right.</param>
    void LaySide(int x, int y, int side)
    {
        int beside = x + side;
        bool isLeft = side < 0;
        if (!_plan.IsMass(beside, y))
            Set("Rim" + side, RoomLayers.RimBeside, x, y, _place.rim, Light(beside, y), isLeft);
        else if (PartAt(beside, y) == WallPart.Face)
            Set("Rim" + side, RoomLayers.RimBeside, x, y, _place.rim, Light(beside, y - 1), isLeft);
        else if (_plan.IsMass(x, y + 1) && !_plan.IsMass(beside, y + 1))
            Set("CornerNear" + side, RoomLayers.Edges, x, y, _place.cornerNear, Light(beside, y + 1), isLeft);
        if (PartAt(x, y) != WallPart.AboveFace && PartAt(beside, y) == WallPart.AboveFace)
            Set("CornerFar" + side, RoomLayers.Edges, x, y, _place.cornerFar, Light(beside, y - 2), isLeft);
    }

    /// <summary>
    /// What a cell shows of the wall above a room. The face of a wall is one and a half cells high, so it covers the
    /// lower half of the next cell as well.
    /// </summary>
    WallPart PartAt(int x, int y) =>
        !_plan.IsMass(x, y) ? WallPart.None
        : !_plan.IsMass(x, y - 1) ? WallPart.Face
        : !_plan.IsMass(x, y - 2) ? WallPart.AboveFace
        : WallPart.None;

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
