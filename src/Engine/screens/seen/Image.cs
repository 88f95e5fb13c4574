using System.Numerics;

namespace Engine;

public enum ImageKind
{
    Auto,
    Simple,
    Tiled,
}

/// <summary>The side from which a part of an image is shown. Clock hides the rest clockwise from the top.</summary>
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
/// A picture that fills its box. Pictures with slices keep their corners. Without a picture it is one plain colour.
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
    /// Repeats the picture beside its box as far as the window reaches, mirrored each time: for scenery at the edge of
    /// a wide window.
    /// </summary>
    public Onward goesOn;

    /// <summary>From 0 to 1.</summary>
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
        if (picture is null)
        {
            SpriteRecord plain = Record(opacity) with { Kind = SpriteKind.Plain };
            plain.Lay(Fill(area), place);
            into.Add(plain);
            return;
        }
        Area room = keepsShape ? Shape(area, picture) : area;
        if (picture.Sprite is { } piece)
            DrawPiece(into, picture, piece, room, place, opacity);
        else
            DrawFigure(into, picture, room, place, opacity);
    }

    void DrawPiece(SpriteList into, Picture whole, in PagePiece piece, in Area room, in Matrix3x2 place, float opacity)
    {
        bool isDial = filled < 1 && fillFrom == FillFrom.Clock,
            isCut = filled < 1 && !isDial;
        SpriteRecord record = Record(opacity);
        if (isDial)
            (record.Kind, record.Dissolve) = (SpriteKind.Dial, (byte)((1 - filled) * 255));
        var drawing = new ImageDrawing(into, whole, mirror, record, piece, room, place);
        if (isCut)
            into.BeginClip(Fill(room), place);
        if (kind == ImageKind.Tiled)
            drawing.AddTiled();
        else if (kind == ImageKind.Auto && whole.Slices is { } slices)
            drawing.AddSliced(slices);
        else
            drawing.AddWhole();
        if (goesOn != Onward.Nowhere)
            drawing.AddOnward(goesOn == Onward.Left, Game.Screens.Window);
        if (isCut)
            into.EndClip();
    }

    SpriteRecord Record(float opacity) =>
        new()
        {
            Tint = tint.WithAlpha(opacity).Packed,
            Flash = (byte)(flash * 255),
            FlashColor = flashColor.Packed,
            Grey = (byte)(grey * 255),
        };

    void DrawFigure(SpriteList into, Picture figure, in Area room, in Matrix3x2 place, float opacity)
    {
        Look look = Look.Inside(room, figure.Box, mirror, place);
        look.Tint = tint.WithAlpha(opacity);
        look.Flash = flash;
        look.FlashColor = flashColor;
        look.Grey = grey;
        figure.Draw(into, look);
    }

    static Area Shape(in Area area, Picture picture)
    {
        Vector2 size = new(picture.Width, picture.Height);
        size *= Math.Min(area.Size.X / size.X, area.Size.Y / size.Y);
        return new(area.Middle - size / 2, size);
    }

    Area Fill(in Area area)
    {
        if (filled >= 1)
            return area;
        return fillFrom switch
        {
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
    }
}
