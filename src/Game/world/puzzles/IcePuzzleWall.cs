using Engine;

/// <summary>Closes edges of its cell, from both sides.</summary>
public sealed class IcePuzzleWall : GridCover
{
    public WallType wallType = WallType.I_Up;

    /// <summary>Each is seen when that edge is closed.</summary>
    public required SceneObject up,
        right,
        down,
        left;

    public bool HasWall(WallType edge) => (wallType & edge) != 0;

    public override bool Initialize(Grid? newGrid)
    {
        up.IsOn = HasWall(WallType.I_Up);
        right.IsOn = HasWall(WallType.I_Right);
        down.IsOn = HasWall(WallType.I_Down);
        left.IsOn = HasWall(WallType.I_Left);
        return base.Initialize(newGrid);
    }

    /// <summary>A slanting way is closed when either of its two sides is.</summary>
    public override bool AllowsMove(Grid from, Grid to)
    {
        Vector2Int way =
            from == ThisGrid ? to.pos - from.pos
            : to == ThisGrid ? from.pos - to.pos
            : default;
        return !(
            way.y > 0 && HasWall(WallType.I_Up)
            || way.x > 0 && HasWall(WallType.I_Right)
            || way.y < 0 && HasWall(WallType.I_Down)
            || way.x < 0 && HasWall(WallType.I_Left)
        );
    }

    public override void OnCharacterEnter(Character character) { }

    public override void OnCharacterLeave(Character character) { }
}

/// <summary>Which edges are closed.</summary>
[Flags]
public enum WallType
{
    I_Up = 1,
    I_Right = 2,
    I_Down = 4,
    I_Left = 8,
    L_UpRight = I_Up | I_Right,
    L_RightDown = I_Right | I_Down,
    L_DownLeft = I_Down | I_Left,
    L_LeftUp = I_Left | I_Up,
    U_OpenUp = I_Right | I_Down | I_Left,
    U_OpenRight = I_Up | I_Down | I_Left,
    U_OpenDown = I_Up | I_Right | I_Left,
    U_OpenLeft = I_Up | I_Right | I_Down,
}
