using System.Numerics;
using Engine;

/// <summary>
/// One picture of an effect, on its way from one place and size to another. It is bright at first and then fades.
/// </summary>
public sealed class SongEffectPiece
{
    public required Picture picture;
    public float delay,
        seconds = 0.3f;

    /// <summary>Where it begins and how far it goes, in cells.</summary>
    public Vector2 place,
        move;
    public float scale = 1,
        scaleAtEnd = 1;
    public float angle,
        spin;

    /// <summary>Whether the picture itself is turned with the lane. Otherwise only its place is.</summary>
    public bool turns;
    public bool mirror;
    public bool onlyPerfect;

    /// <param name="lane">Turns the right lane into the one that was struck.</param>
    /// <param name="toView">Leads from the effect's own cells to the drawing list.</param>
    public void Draw(SpriteList into, float age, in Matrix3x2 lane, in Matrix3x2 toView)
    {
        float part = (age - delay) / seconds;
        if (part is < 0 or >= 1)
            return;
        float eased = 1 - (1 - part) * (1 - part) * (1 - part),
            size = float.Lerp(scale, scaleAtEnd, eased) / Picture.UnitsPerCell;
        Matrix3x2 own =
            Matrix3x2.CreateScale(mirror ? -size : size, -size)
            * Matrix3x2.CreateRotation((angle + spin * eased) * MathF.PI / 180);
        Vector2 at = Vector2.Transform(place + move * eased, lane);
        if (turns)
            own *= lane;
        own.Translation = at;
        picture.Draw(
            into,
            new Look { Place = own * toView, Tint = Color.White.WithAlpha(Math.Min(1, (1 - part) * 2)) }
        );
    }
}
