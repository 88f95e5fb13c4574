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
    const float Diagonal = 0.70710677f;

    public static Vector2 ToVector(this SawDirection way) =>
        way switch
        {
            SawDirection.Up => new(0, 1),
            SawDirection.Down => new(0, -1),
            SawDirection.Left => new(-1, 0),
            SawDirection.Right => new(1, 0),
            SawDirection.UpLeft => new(-Diagonal, Diagonal),
            SawDirection.UpRight => new(Diagonal, Diagonal),
            SawDirection.DownLeft => new(-Diagonal, -Diagonal),
            SawDirection.DownRight => new(Diagonal, -Diagonal),
            _ => default,
        };
}
