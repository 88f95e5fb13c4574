using System.Numerics;
using Engine;

/// <summary>One sign in one style, shaped once and drawn by all numbers that show it.</summary>
public sealed class DamageNumberGlyph
{
    readonly TextBlock _edge,
        _face;

    public DamageNumberGlyph(Letters letters, TextLook look, string sign)
    {
        Sign = sign;
        // Drawn separately, since the edge of a sign must not cover the face of the one before it.
        _edge = new(letters) { Text = sign, Look = look with { color = look.outlineColor } };
        _face = new(letters) { Text = sign, Look = look with { outline = 0 } };
    }

    public string Sign { get; }
    public bool IsDecimalPoint => Sign == ".";

    /// <summary>In units of a picture.</summary>
    public Vector2 Size => _face.Size;

    public void DrawEdge(SpriteList into, in Matrix3x2 place, Color tint) => _edge.Draw(into, place, tint);

    public void DrawFace(SpriteList into, in Matrix3x2 place, Color tint) => _face.Draw(into, place, tint);
}
