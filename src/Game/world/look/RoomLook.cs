using System.Numerics;
using Engine;

/// <summary>
/// Draws a room: a floor whose cells can be counted, the walls and rooms around it, lamps, doors, and the light of the
/// place.
/// </summary>
public sealed class RoomLook : Component
{
    const float TorchBesideDoor = 2.3f,
        TorchCloseToDoor = 1.25f,
        TorchAboveDoor = 0.1f,
        BannerBesideDoor = 1.25f,
        BannerBelowDoor = 0.38f,
        PieceBesideDoor = 3.6f,
        WallHeight = 2.2f;
    static readonly Color _dusk = Color.Parse("#150c22");

    public required PlaceLook place;
    public required Template torch,
        door,
        banner;
    public required Picture shadeFar,
        shadeSide;

    /// <summary>Hides the secret corners that nobody has found yet.</summary>
    public required Template unknownCorner;

    /// <summary>Adds no lamps, banners or carpets, because the room's own file has them.</summary>
    public bool isBare;

    /// <summary>How long the light takes to rise when the hero comes in.</summary>
    public float riseSeconds;

    readonly List<SceneObject> _hung = [];
    SceneObject? _things;
    Vector2 _size;

    /// <summary>Where the room lies in the world, with its upper wall.</summary>
    public Area Stage => new(Object.Position - new Vector2(0.5f), _size + new Vector2(0, WallHeight));

    /// <summary>What hangs on the walls, such as lamps and banners.</summary>
    public IReadOnlyList<SceneObject> Hung => _hung;

    /// <summary>
    /// Draws a rectangular room with one door, which leads nowhere. What was drawn before is taken away.
    /// </summary>
    public void Lay(int columns, int rows) =>
        Lay(new RoomShape(columns, rows), [(new((columns - 1) / 2f, rows), null)]);

    /// <param name="ways">
    /// The cells of the doors in the upper wall, and the portal with which each opens. A door without one stays shut.
    /// </param>
    public void Lay(RoomShape shape, IReadOnlyList<(Vector2 Cell, Portal? Way)> ways)
    {
        _things?.Destroy();
        _hung.Clear();
        _things = new SceneObject("Things", Object);
        _size = new(shape.Columns, shape.Rows);
        if (IsActive)
            Game.Drawing.Dark = place.dark;
        var around = new RoomSurroundings(shape, place.neighbours);
        if (place.thicket.Length > 0)
            Thicket.Grow(_things, place, around);
        else
        {
            Masonry.Build(_things, place, around, shadeFar, shadeSide);
            new Furniture(_things, place).FillNeighbours(around);
            if (place.neighbours.Length > 0)
                _things.Add(
                    new DuskAround
                    {
                        room = Stage with { Least = new(-0.5f) },
                        order = RoomLayers.Dusk,
                        tint = _dusk,
                    }
                );
        }
        foreach ((Vector2 cell, Portal? way) in ways)
            LayWay(shape, cell, way);
        new SceneObject("Motes", _things) { LocalPosition = new((shape.Columns - 1) / 2f, shape.Rows / 2f) }.Add(
            new Particles { effect = place.motes, order = RoomLayers.Motes }
        );
    }

    /// <summary>The light that the hero carries takes the colour of the place.</summary>
    public void Welcome(SceneObject hero) => hero.NeedInChildren<RoomLight>().color = place.hero;

    protected override void Enabled()
    {
        if (riseSeconds <= 0)
            Game.Drawing.Dark = place.dark;
        else
            Game.Tweens.Run(Object, riseSeconds, part => Game.Drawing.Dark = Color.Mix(new(0, 0, 0), place.dark, part))
                .With(Ease.OutQuad);
    }

    protected override void Disabled() => Game.Tweens.Kill(Object);

    /// <summary>A door with what hangs beside it, and the path to it.</summary>
    void LayWay(RoomShape shape, Vector2 cell, Portal? way)
    {
        Hang(door, null, cell.X, cell.Y - 0.5f).Need<RoomDoor>().Lead(place.doorClosed, place.doorOpen, way);
        if (isBare)
            return;
        LayPath(shape, (int)cell.X, (int)cell.Y - 1);
        Decorate(shape, cell);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            bool isWide = HasWallBeside(shape, cell, side * TorchBesideDoor);
            if (!isWide && !HasWallBeside(shape, cell, side * TorchCloseToDoor))
                continue;
            // A short wall has only place for the lamp.
            if (isWide && place.banner is not null)
                Hang(banner, place.banner, cell.X + side * BannerBesideDoor, cell.Y - BannerBelowDoor);
            float beside = isWide ? TorchBesideDoor : TorchCloseToDoor;
            Hang(torch, place.lamp, cell.X + side * beside, cell.Y + TorchAboveDoor).NeedInChildren<RoomLight>().color =
                place.torch;
        }
    }

    /// <summary>Whether the wall goes on there in one line with the door, so that something can hang on it.</summary>
    static bool HasWallBeside(RoomShape shape, Vector2 door, float away)
    {
        int x = (int)MathF.Round(door.X + away);
        return shape.Has(x, (int)door.Y - 1) && !shape.Has(x, (int)door.Y);
    }

    /// <summary>
    /// Leads from the door straight down, as far as there is ground, so that a player who comes in sees the way out.
    /// </summary>
    void LayPath(RoomShape shape, int x, int top)
    {
        if (place.path.Length == 0)
            return;
        TileLayer path = new SceneObject("Path", _things).Add(new TileLayer { order = RoomLayers.Path });
        for (int y = top; shape.Has(x, y); y--)
            path.Set(
                x,
                y,
                place.pathEnd is not null && !shape.Has(x, y - 1)
                    ? place.pathEnd
                    : place.path[(top - y) % place.path.Length]
            );
    }

    /// <summary>Adds the pieces by which one part of a stage differs from the others.</summary>
    void Decorate(RoomShape shape, Vector2 door)
    {
        place.crest?.Copy(_things, door - new Vector2(0, 0.5f));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            if (
                HasWallBeside(shape, door, side * PieceBesideDoor)
                && place.beside?.Copy(_things, new(door.X + side * PieceBesideDoor, door.Y - 0.5f)) is { } piece
            )
            {
                piece.LocalScale = new(-side, 1);
                _hung.Add(piece);
            }
        }
        if (place.emblem is not null)
            LayEmblem(place.emblem, shape, door);
    }

    /// <summary>In the middle of the way to the door, or below it where enough of the floor is bare.</summary>
    void LayEmblem(Template emblem, RoomShape shape, Vector2 door)
    {
        for (int y = shape.Rows / 2; y > 0; y--)
            if (IsBareAround((int)door.X, y))
            {
                emblem.Copy(_things, new(door.X, y));
                return;
            }

        bool IsBareAround(int x, int y)
        {
            for (int column = x - 1; column <= x + 1; column++)
            for (int row = y - 1; row <= y + 1; row++)
                if (!shape.IsBare(column, row))
                    return false;
            return true;
        }
    }

    SceneObject Hang(Template thing, Picture? picture, float x, float y)
    {
        SceneObject hung = thing.Copy(_things, new(x, y));
        if (picture is not null)
            hung.NeedInChildren<Sprite>().picture = picture;
        _hung.Add(hung);
        return hung;
    }
}
