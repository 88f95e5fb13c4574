using System.Numerics;

/// <summary>The line along which a shot or a saw comes.</summary>
static class StraightWay
{
    /// <summary>
    /// Less than half a cell. Right beside the archer, shots that fan out cut off corners of cells that aren't red.
    /// </summary>
    const float Reach = 0.45f;

    /// <summary>From half a cell on, the thing has left that cell or has never come there.</summary>
    const float Behind = 0.5f;

    /// <summary>At its end the thing strikes whoever stands so near ahead, and his cell is red.</summary>
    public const float Beyond = 0.75f;

    /// <summary>
    /// Red cells must be reliable: a hero whose cell lies beside the line, behind the thing or beyond its end isn't
    /// hit, even if that passes a corner of it or his body still sticks out of it.
    /// </summary>
    /// <param name="place">Where the thing is now.</param>
    /// <param name="way">Into which direction it moves, with a length of 1.</param>
    /// <param name="left">How far it still flies, if nothing stops it.</param>
    public static bool Spares(IDamageable target, Vector2 place, Vector2 way, float left = float.PositiveInfinity)
    {
        if (target.Object.Get<Player>() is not { StruckGrid: { } stands })
            return false;
        Vector2 there = new Vector2(stands.x, stands.y) - place;
        float ahead = Vector2.Dot(there, way);
        return MathF.Abs(there.X * way.Y - there.Y * way.X) > Reach || ahead < -Behind || ahead > left + Beyond;
    }
}
