using System.Numerics;
using Engine;

/// <summary>Covers the whole screen evenly, dark or white. Its opacity says how far it is closed.</summary>
public sealed class FadeCover : CoverImage
{
    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        into.Fill(place, area.Least, area.Most, tint.WithAlpha(tint.A * alpha));
        DrawLife(into, area, place, alpha * Math.Clamp(tint.A * 8 - 7, 0, 1));
    }
}
