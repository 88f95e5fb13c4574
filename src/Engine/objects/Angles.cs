using System.Numerics;

namespace Engine;

/// <summary>Angles as objects have them: degrees against the clock, 0 to the right.</summary>
public static class Angles
{
    /// <summary>0 for a way that leads nowhere.</summary>
    public static float Of(Vector2 way) => MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;

    public static float Of(Vector3 way) => Of(new Vector2(way.X, way.Y));

    /// <summary>Of length 1.</summary>
    public static Vector2 WayOf(float angle)
    {
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        return new(cos, sin);
    }
}
