using System.Numerics;

namespace Engine;

/// <summary>Where a picture or a figure is drawn, and what lies over all of it. Amounts go from 0 to 1.</summary>
public struct Look()
{
    /// <summary>From units of the drawing to the canvas, both with y downwards.</summary>
    public Matrix3x2 Place = Matrix3x2.Identity;
    public Color Tint = Color.White;
    public Color FlashColor = Color.White;
    public float Flash,
        Grey,
        Dissolve;

    /// <summary>How much the light map darkens it.</summary>
    public float Lit;

    /// <summary>Brightens what is behind instead of covering it.</summary>
    public bool Additive;

    /// <summary>The way from a lifted figure to the ground on which its shadow lies, in canvas units.</summary>
    public Vector2 ToGround;

    /// <summary>How large the shadow of a figure is, in place of the size that the clip gives it.</summary>
    public Vector2? ShadowSize;

    /// <summary>How solid a figure's hat is, so that somebody behind it can be seen.</summary>
    public float Hat = 1;

    /// <summary>In canvas units; 0 draws none.</summary>
    public float OutlineWidth;
    public Color OutlineColor = Color.White;

    /// <summary>A sprite with all of this but its place.</summary>
    internal readonly SpriteRecord Record =>
        new()
        {
            Tint = Tint.Packed,
            Flash = Byte(Flash),
            FlashColor = FlashColor.Packed,
            Grey = Byte(Grey),
            Dissolve = Byte(Dissolve),
            Lit = Byte(Lit),
            Additive = Additive ? byte.MaxValue : (byte)0,
        };

    /// <summary>As large as the room allows without being stretched, and in its middle.</summary>
    /// <param name="place">From the room, with its y upwards, to the drawing list.</param>
    internal static Look Inside(in Area room, in PictureBox box, bool mirror, in Matrix3x2 place)
    {
        float scale = Math.Min(room.Size.X / box.Width, room.Size.Y / box.Height),
            across = mirror ? -scale : scale;
        Vector2 origin =
            room.Middle - new Vector2(across * (box.Left + box.Width / 2), -scale * (box.Top + box.Height / 2));
        return new() { Place = new Matrix3x2(across, 0, 0, -scale, origin.X, origin.Y) * place };
    }

    static byte Byte(float amount) => (byte)(Math.Clamp(amount, 0, 1) * 255 + 0.5f);
}
