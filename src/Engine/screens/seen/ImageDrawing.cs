using System.Numerics;

namespace Engine;

/// <summary>One picture on its way into the drawing list: whole, in nine parts or as tiles.</summary>
readonly struct ImageDrawing
{
    readonly SpriteList _into;
    readonly SpriteRecord _record;
    readonly PagePiece _piece;
    readonly PictureBox _box;
    readonly Area _room;
    readonly bool _isMirrored;

    /// <param name="record">Its colours and effects; piece and place are filled in here.</param>
    /// <param name="room">What the picture fills.</param>
    /// <param name="place">From there to the list.</param>
    public ImageDrawing(
        SpriteList into,
        Picture picture,
        bool isMirrored,
        in SpriteRecord record,
        in PagePiece piece,
        in Area room,
        in Matrix3x2 place
    )
    {
        _into = into;
        _record = record;
        _piece = piece;
        _box = picture.Box;
        _room = room;
        _isMirrored = isMirrored;
        Place = place;
    }

    Matrix3x2 Place { get; init; }

    public void AddWhole()
    {
        Vector2 scale = new(_room.Size.X / _box.Width, _room.Size.Y / _box.Height);
        Vector2 least = new(
            _room.Least.X + (_piece.X - _box.Left) * scale.X,
            _room.Most.Y - (_piece.Y - _box.Top + _piece.Height) * scale.Y
        );
        Add(Vector2.Zero, Vector2.One, new(least, new Vector2(_piece.Width, _piece.Height) * scale));
    }

    /// <summary>Copies beside it, turned around each time, as far as the window reaches.</summary>
    public void AddOnward(bool isLeft, in Area window)
    {
        // Edge to edge: where two of a mist lay over each other, a line would be seen.
        float way = _room.Size.X * (isLeft == Place.M11 > 0 ? -1 : 1),
            half = _room.Size.X / 2 * MathF.Abs(Place.M11);
        // Copies of a picture that is squeezed to a line would never reach the edge.
        if (MathF.Abs(way * Place.M11) < 1)
            return;
        for (int i = 1; ; i++)
        {
            float middle = _room.Middle.X + i * way,
                seen = Vector2.Transform(new(middle, _room.Middle.Y), Place).X;
            if (isLeft ? seen + half < window.Least.X : seen - half > window.Most.X)
                return;
            float turned = i % 2 == 1 ? -1 : 1;
            Matrix3x2 aside = new(turned, 0, 0, 1, middle - turned * _room.Middle.X, 0);
            (this with { Place = aside * Place }).AddWhole();
        }
    }

    /// <summary>Nine parts: the corners keep their size, unless the box is too small for them.</summary>
    public void AddSliced(in Slices slices)
    {
        float shrink = Math.Min(
            1,
            Math.Min(_room.Size.X / (slices.Left + slices.Right), _room.Size.Y / (slices.Top + slices.Bottom))
        );
        Span<float> fromX = [0, slices.Left, _box.Width - slices.Right, _box.Width],
            toX = [0, slices.Left * shrink, _room.Size.X - slices.Right * shrink, _room.Size.X];
        Span<float> fromY = [0, slices.Top, _box.Height - slices.Bottom, _box.Height],
            toY = [0, slices.Top * shrink, _room.Size.Y - slices.Bottom * shrink, _room.Size.Y];
        Vector2 corner = new(_piece.X - _box.Left, _piece.Y - _box.Top),
            size = new(_piece.Width, _piece.Height);
        for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
        {
            // Transparent margins are not on the page, so a part may be smaller than its cell.
            Vector2 from = Vector2.Max(new(fromX[column], fromY[row]), corner),
                to = Vector2.Min(new(fromX[column + 1], fromY[row + 1]), corner + size);
            if (to.X - from.X < 0.01f || to.Y - from.Y < 0.01f)
                continue;
            float x = Map(from.X, column, fromX, toX),
                wide = Map(to.X, column, fromX, toX) - x,
                y = Map(from.Y, row, fromY, toY),
                high = Map(to.Y, row, fromY, toY) - y;
            Area area = new(new(_room.Least.X + x, _room.Most.Y - y - high), new(wide, high));
            Add((from - corner) / size, (to - corner) / size, area);
        }

        static float Map(float at, int part, Span<float> from, Span<float> to) =>
            to[part] + (at - from[part]) * (to[part + 1] - to[part]) / (from[part + 1] - from[part]);
    }

    public void AddTiled()
    {
        // A screen that turns like a card is squeezed along one axis only, and its tiles with it.
        float wide = new Vector2(Place.M11, Place.M12).Length(),
            high = new Vector2(Place.M21, Place.M22).Length();
        Cut(Vector2.Zero, Vector2.One, _room, out SpriteRecord whole);
        _into.AddTiled(whole, _piece.Width * wide, _piece.Height * high);
    }

    void Add(Vector2 from, Vector2 to, in Area area)
    {
        Cut(from, to, area, out SpriteRecord part);
        _into.Add(part);
    }

    /// <param name="from">The part of the piece that is shown: 0 is its upper left corner, 1 the opposite one.</param>
    void Cut(Vector2 from, Vector2 to, in Area area, out SpriteRecord part)
    {
        part = _record;
        int wide = _piece.Right - _piece.Left,
            high = _piece.Bottom - _piece.Top;
        (part.Left, part.Right) = ((ushort)(_piece.Left + wide * from.X), (ushort)(_piece.Left + wide * to.X));
        (part.Top, part.Bottom) = ((ushort)(_piece.Top + high * from.Y), (ushort)(_piece.Top + high * to.Y));
        if (_isMirrored)
            (part.Left, part.Right) = (part.Right, part.Left);
        part.Page = _piece.Page;
        part.Lay(area, Place);
    }
}
