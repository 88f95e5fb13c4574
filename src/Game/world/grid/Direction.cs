/// <summary>Where something looks or goes.</summary>
public enum Direction
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
    UpLeft = 4,
    UpRight = 5,
    DownLeft = 6,
    DownRight = 7,

    /// <summary>No particular direction.</summary>
    Common = 8,
}
