using System.Numerics;

namespace Engine;

/// <summary>One picture on its way into the drawing list: whole, in nine parts or as tiles.</summary>
readonly struct ImageDrawing
{
    public required SpriteList Into { get; init; }

    /// <summary>Its colours and effects; piece and place are filled in here.</summary>
    public required SpriteRecord Record { get; init; }
    public required PictureBox Box { get; init; }
    public required PagePiece Piece { get; init; }
    public required bool IsMirrored { get; init; }

    /// <summary>What the picture fills, and the way from there to the list.</summary>
    public required Area Room { get; init; }
    public required Matrix3x2 Place { get; init; }

    public void AddWhole()
    {
        Vector2 scale = new(Room.Size.X / Box.Width, Room.Size.Y / Box.Height);
        Vector2 least = new(
            Room.Least.X + (Piece.X - Box.Left) * scale.X,
            Room.Most.Y - (Piece.Y - Box.Top + Piece.Height) * scale.Y
        );
        Add(Vector2.Zero, Vector2.One, new(least, new Vector2(Piece.Width, Piece.Height) * scale));
    }

    /// <summary>Copies beside it, turned around each time, as far as the window reaches.</summary>
    public void AddOnward(bool isLeft, in Area window)
    {
        // Edge to edge: where two of a mist lay over each other, a line would be seen.
        float way = Room.Size.X * (isLeft == Place.M11 > 0 ? -1 : 1),
            half = Room.Size.X / 2 * MathF.Abs(Place.M11);
        if (MathF.Abs(way * Place.M11) < 1)
            return;
        for (int i = 1; ; i++)
        {
            float middle = Room.Middle.X + i * way,
                seen = Vector2.Transform(new(middle, Room.Middle.Y), Place).X;
            if (isLeft ? seen + half < window.Least.X : seen - half > window.Most.X)
                return;
            float turned = i % 2 == 1 ? -1 : 1;
            Matrix3x2 aside = new(turned, 0, 0, 1, middle - turned * Room.Middle.X, 0);
            (this with { Place = aside * Place }).AddWhole();
        }
    }

    /// <summary>Nine parts: the corners keep their size, unless the box is too small for them.</summary>
    public void AddSliced(in Slices slices)
    {
        float shrink = Math.Min(
            1,
            Math.Min(
                Room.Size.X / Math.Max(1, slices.Left + slices.Right),
                Room.Size.Y / Math.Max(1, slices.Top + slices.Bottom)
            )
        );
        Span<float> fromX = [0, slices.Left, Box.Width - slices.Right, Box.Width],
            toX = [0, slices.Left * shrink, Room.Size.X - slices.Right * shrink, Room.Size.X];
        Span<float> fromY = [0, slices.Top, Box.Height - slices.Bottom, Box.Height],
            toY = [0, slices.Top * shrink, Room.Size.Y - slices.Bottom * shrink, Room.Size.Y];
        Vector2 corner = new(Piece.X - Box.Left, Piece.Y - Box.Top),
            size = new(Piece.Width, Piece.Height);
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
            Area area = new(new(Room.Least.X + x, Room.Most.Y - y - high), new(wide, high));
            Add((from - corner) / size, (to - corner) / size, area);
        }

        static float Map(float at, int part, Span<float> from, Span<float> to) =>
            to[part] + (at - from[part]) * (to[part + 1] - to[part]) / Math.Max(0.01f, from[part + 1] - from[part]);
    }

    public void AddTiled()
    {
        float scale = new Vector2(Place.M11, Place.M12).Length();
        Into.AddTiled(Part(Vector2.Zero, Vector2.One, Room), Piece.Width * scale, Piece.Height * scale);
    }

    void Add(Vector2 from, Vector2 to, in Area area) => Into.Add(Part(from, to, area));

    /// <param name="from">The part of the piece that is shown: 0 is its upper left corner, 1 the opposite one.</param>
    SpriteRecord Part(Vector2 from, Vector2 to, in Area area)
    {
        SpriteRecord part = Record;
        int wide = Piece.Right - Piece.Left,
            high = Piece.Bottom - Piece.Top;
        (part.Left, part.Right) = ((ushort)(Piece.Left + wide * from.X), (ushort)(Piece.Left + wide * to.X));
        (part.Top, part.Bottom) = ((ushort)(Piece.Top + high * from.Y), (ushort)(Piece.Top + high * to.Y));
        if (IsMirrored)
            (part.Left, part.Right) = (part.Right, part.Left);
        part.Page = Piece.Page;
        part.Lay(area, Place);
        return part;
    }
}
