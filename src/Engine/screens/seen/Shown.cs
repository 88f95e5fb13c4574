using System.Numerics;

namespace Engine;

/// <summary>Anything that is seen on a box of a screen.</summary>
public abstract class Shown : Component
{
    public Color tint = Color.White;

    /// <param name="place">From the box, around its pivot and with y upwards, to the drawing list.</param>
    /// <param name="alpha">Of all groups above it.</param>
    public abstract void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha);
}
