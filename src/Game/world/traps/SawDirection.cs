using System.Numerics;

public enum SawDirection
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
    UpLeft = 4,
    UpRight = 5,
    DownLeft = 6,
    DownRight = 7,
}

public static class SawDirections
{
    /// <summary>
    /// Saw directions have the same numbers as <see cref="Direction"/>. Any other number gives a vector without length.
    /// </summary>
    public static Vector2 ToVector(this SawDirection way)
    {
        if (way is < SawDirection.Up or > SawDirection.DownRight)
            return default;
        Vector3 vector = DirUtil.DirectionToVector3((Direction)way);
        return new(vector.X, vector.Y);
    }
}
