using System.Numerics;

namespace Engine;

public enum ImageKind
{
    Auto,
    Simple,
    Sliced,
    Tiled,
}

/// <summary>From where a part of an image is shown.</summary>
public enum FillFrom
{
    Left,
    Right,
    Bottom,
    Top,
    Clock,
}

/// <summary>On which side a picture is repeated.</summary>
public enum Onward
{
    Nowhere,
    Left,
    Right,
}

/// <summary>
/// A picture that fills its box. Pictures with slices keep their corners; no picture is one plain colour.
/// </summary>
public class Image : Shown, ICatching, IContent
{
    public Picture? picture;
    public ImageKind kind;

    /// <summary>The part that is seen, from 0 to 1.</summary>
    public float filled = 1;
    public FillFrom fillFrom;

    /// <summary>As large as the box allows without being stretched.</summary>
    public bool keepsShape;

    /// <summary>Turned left to right.</summary>
    public bool mirror;

    /// <summary>
    /// Goes on beside its box as far as the window reaches, turned around each time: for scenery at the edge of a wide
    /// window.
    /// </summary>
    public Onward goesOn;

    public float flash,
        grey;
    public Color flashColor = Color.White;

    /// <summary>Keeps presses from what lies behind it, also when it is transparent.</summary>
    public bool catches = true;

    public bool CatchesPresses => IsActive && catches;

    public Vector2 Preferred(float mostWidth) => picture is null ? Vector2.Zero : new(picture.Width, picture.Height);

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        float opacity = tint.A * alpha;
        if (opacity <= 0 || filled <= 0 || area.Size.X <= 0 || area.Size.Y <= 0)
            return;
        SpriteRecord record = new()
        {
            Tint = tint.WithAlpha(opacity).Packed,
            Flash = (byte)(Math.Clamp(flash, 0, 1) * 255),
            FlashColor = flashColor.Packed,
            Grey = (byte)(Math.Clamp(grey, 0, 1) * 255),
        };
        if (picture is null)
        {
            Add(into, record with { Kind = SpriteKind.Plain }, Fill(area), place);
            return;
        }
        Area room = keepsShape ? Shape(area) : area;
        if (picture.Sprite is not { } piece)
        {
            DrawFigure(into, room, place, opacity);
            return;
        }
        bool isCut = filled < 1 && fillFrom != FillFrom.Clock;
        if (isCut)
            BeginCut(into, Fill(room), place);
        if (filled < 1 && fillFrom == FillFrom.Clock)
            record = record with { Kind = SpriteKind.Dial, Dissolve = (byte)((1 - filled) * 255) };
        if (kind == ImageKind.Sliced || kind == ImageKind.Auto && picture.Slices is not null)
            DrawSliced(into, record, piece, picture.Slices ?? default, room, place);
        else if (kind == ImageKind.Tiled)
            DrawTiled(into, record, piece, room, place);
        else
            DrawWhole(into, record, piece, room, place);
        if (goesOn != Onward.Nowhere)
            DrawOnward(into, record, piece, room, place);
        if (isCut)
            into.EndClip();
    }

    void DrawWhole(SpriteList into, SpriteRecord record, in PagePiece piece, in Area room, in Matrix3x2 place)
    {
        PictureBox box = picture!.Box; // Only called with a picture.
        Vector2 scale = new(room.Size.X / box.Width, room.Size.Y / box.Height);
        Vector2 least = new(
            room.Least.X + (piece.X - box.Left) * scale.X,
            room.Most.Y - (piece.Y - box.Top + piece.Height) * scale.Y
        );
        Add(into, Cut(record, piece, 0, 0, 1, 1), new(least, new Vector2(piece.Width, piece.Height) * scale), place);
    }

    void DrawOnward(SpriteList into, SpriteRecord record, in PagePiece piece, in Area room, in Matrix3x2 place)
    {
        Area window = Game.Screens.Window;
        bool isLeft = goesOn == Onward.Left;
        // Edge to edge: where two of a mist lay over each other, a line would be seen.
        float way = room.Size.X * (isLeft == place.M11 > 0 ? -1 : 1);
        if (MathF.Abs(way * place.M11) < 1)
            return;
        for (int i = 1; ; i++)
        {
            float middle = room.Middle.X + i * way,
                half = room.Size.X / 2 * MathF.Abs(place.M11);
            float seen = Vector2.Transform(new(middle, room.Middle.Y), place).X;
            if (isLeft ? seen + half < window.Least.X : seen - half > window.Most.X)
                return;
            float turned = i % 2 == 1 ? -1 : 1;
            DrawWhole(
                into,
                record,
                piece,
                room,
                new Matrix3x2(turned, 0, 0, 1, middle - turned * room.Middle.X, 0) * place
            );
        }
    }

    /// <summary>Nine parts: the corners keep their size, unless the box is too small for them.</summary>
    void DrawSliced(
        SpriteList into,
        SpriteRecord record,
        in PagePiece piece,
        in Slices slices,
        in Area room,
        in Matrix3x2 place
    )
    {
        PictureBox box = picture!.Box; // Only called with a picture.
        float shrink = Math.Min(
            1,
            Math.Min(
                room.Size.X / Math.Max(1, slices.Left + slices.Right),
                room.Size.Y / Math.Max(1, slices.Top + slices.Bottom)
            )
        );
        Span<float> fromX = [0, slices.Left, box.Width - slices.Right, box.Width],
            toX = [0, slices.Left * shrink, room.Size.X - slices.Right * shrink, room.Size.X];
        Span<float> fromY = [0, slices.Top, box.Height - slices.Bottom, box.Height],
            toY = [0, slices.Top * shrink, room.Size.Y - slices.Bottom * shrink, room.Size.Y];
        float pieceLeft = piece.X - box.Left,
            pieceTop = piece.Y - box.Top;
        for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
        {
            // Transparent margins are not on the page, so a part may be smaller than its cell.
            float left = Math.Max(fromX[column], pieceLeft),
                right = Math.Min(fromX[column + 1], pieceLeft + piece.Width);
            float top = Math.Max(fromY[row], pieceTop),
                bottom = Math.Min(fromY[row + 1], pieceTop + piece.Height);
            if (right - left < 0.01f || bottom - top < 0.01f)
                continue;
            float x = Map(left, column, fromX, toX),
                wide = Map(right, column, fromX, toX) - x,
                y = Map(top, row, fromY, toY),
                high = Map(bottom, row, fromY, toY) - y;
            Add(
                into,
                Cut(
                    record,
                    piece,
                    (left - pieceLeft) / piece.Width,
                    (top - pieceTop) / piece.Height,
                    (right - pieceLeft) / piece.Width,
                    (bottom - pieceTop) / piece.Height
                ),
                new(new(room.Least.X + x, room.Most.Y - y - high), new(wide, high)),
                place
            );
        }

        static float Map(float at, int part, Span<float> from, Span<float> to) =>
            to[part] + (at - from[part]) * (to[part + 1] - to[part]) / Math.Max(0.01f, from[part + 1] - from[part]);
    }

    void DrawTiled(SpriteList into, SpriteRecord record, in PagePiece piece, in Area room, in Matrix3x2 place)
    {
        record = Cut(record, piece, 0, 0, 1, 1);
        Put(ref record, room, place);
        float scale = new Vector2(place.M11, place.M12).Length();
        into.AddTiled(record, piece.Width * scale, piece.Height * scale);
    }

    void DrawFigure(SpriteList into, in Area room, in Matrix3x2 place, float opacity)
    {
        PictureBox box = picture!.Box; // Only called with a picture.
        float scale = Math.Min(room.Size.X / box.Width, room.Size.Y / box.Height);
        Vector2 origin = room.Middle - new Vector2(box.Left + box.Width / 2, -(box.Top + box.Height / 2)) * scale;
        Look look = new()
        {
            Place = new Matrix3x2(mirror ? -scale : scale, 0, 0, -scale, origin.X, origin.Y) * place,
            Tint = tint.WithAlpha(opacity),
            Flash = flash,
            FlashColor = flashColor,
            Grey = grey,
        };
        picture.Draw(into, look);
    }

    Area Shape(in Area area)
    {
        if (picture is null)
            return area;
        Vector2 size =
            new Vector2(picture.Width, picture.Height)
            * Math.Min(area.Size.X / picture.Width, area.Size.Y / picture.Height);
        return new(area.Middle - size / 2, size);
    }

    Area Fill(in Area area) =>
        fillFrom switch
        {
            _ when filled >= 1 => area,
            FillFrom.Left => area with { Size = new(area.Size.X * filled, area.Size.Y) },
            FillFrom.Right => new(
                new(area.Most.X - area.Size.X * filled, area.Least.Y),
                new(area.Size.X * filled, area.Size.Y)
            ),
            FillFrom.Bottom => area with { Size = new(area.Size.X, area.Size.Y * filled) },
            FillFrom.Top => new(
                new(area.Least.X, area.Most.Y - area.Size.Y * filled),
                new(area.Size.X, area.Size.Y * filled)
            ),
            _ => area,
        };

    static void BeginCut(SpriteList into, in Area area, in Matrix3x2 place)
    {
        Vector2 a = Vector2.Transform(area.Least, place),
            b = Vector2.Transform(area.Most, place);
        into.BeginClip(Math.Min(a.X, b.X), Math.Min(a.Y, b.Y), Math.Max(a.X, b.X), Math.Max(a.Y, b.Y));
    }

    SpriteRecord Cut(SpriteRecord record, in PagePiece piece, float left, float top, float right, float bottom)
    {
        int wide = piece.Right - piece.Left,
            high = piece.Bottom - piece.Top;
        (record.Left, record.Right) = ((ushort)(piece.Left + wide * left), (ushort)(piece.Left + wide * right));
        (record.Top, record.Bottom) = ((ushort)(piece.Top + high * top), (ushort)(piece.Top + high * bottom));
        if (mirror)
            (record.Left, record.Right) = (record.Right, record.Left);
        record.Page = piece.Page;
        return record;
    }

    static void Add(SpriteList into, SpriteRecord record, in Area area, in Matrix3x2 place)
    {
        Put(ref record, area, place);
        into.Add(record);
    }

    static void Put(ref SpriteRecord record, in Area area, in Matrix3x2 place) =>
        record.Lay(area.Middle, new(area.Size.X / 2, 0), new(0, -area.Size.Y / 2), place);
}
