using System.Numerics;
using Engine;

/// <summary>Rounds directions to one of the four sides, and says how to turn effects that point there.</summary>
public static class BlessingCardinalDirection
{
    const float TooShort = 0.0001f;

    /// <summary>A vector without length counts as right, and an exact diagonal as left or right.</summary>
    public static Vector2 SnapToCardinal(Vector2 direction)
    {
        if (direction.LengthSquared() < TooShort)
            return new(1, 0);
        return MathF.Abs(direction.X) >= MathF.Abs(direction.Y)
            ? new(direction.X >= 0 ? 1 : -1, 0)
            : new(0, direction.Y >= 0 ? 1 : -1);
    }

    public static Vector2 SnapToCardinal(Vector3 direction) => SnapToCardinal(new Vector2(direction.X, direction.Y));

    public static Direction ToDirection(Vector2 cardinal) =>
        SnapToCardinal(cardinal) switch
        {
            { Y: > 0 } => Direction.Up,
            { Y: < 0 } => Direction.Down,
            { X: < 0 } => Direction.Left,
            _ => Direction.Right,
        };

    /// <summary>For an effect that is drawn pointing up.</summary>
    public static float GetZRotationForCardinal(Vector2 cardinal) =>
        cardinal.LengthSquared() < TooShort ? -90 : Angles.Of(cardinal) - 90;

    /// <summary>
    /// For an effect that is drawn pointing left, and that its template has already turned by some degrees.
    /// </summary>
    public static float GetZRotationForLeftFacingFx(Vector2 cardinal, float prefabLocalZDegrees) =>
        cardinal.LengthSquared() < TooShort ? -prefabLocalZDegrees : Angles.Of(cardinal) + 180 - prefabLocalZDegrees;

    /// <summary>Only for the four sides. Everything else counts as right, unlike in <see cref="DirUtil"/>.</summary>
    public static Vector3 DirectionToVector3(Direction direction) =>
        direction switch
        {
            Direction.Up => new(0, 1, 0),
            Direction.Down => new(0, -1, 0),
            Direction.Left => new(-1, 0, 0),
            _ => new(1, 0, 0),
        };
}
