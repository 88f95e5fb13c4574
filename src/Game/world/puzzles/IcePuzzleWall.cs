using Engine;

/// <summary>Walls on some edges of a cell. They block steps into the cell and out of it.</summary>
public sealed class IcePuzzleWall : GridCover
{
    public WallType wallType = WallType.I_Up;

    /// <summary>The picture of the wall on each edge.</summary>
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

    /// <summary>A diagonal step is blocked when one of the two edges that it passes is closed.</summary>
    public override bool AllowsMove(Grid from, Grid to)
    {
        // The way out of this cell, whichever way the step goes.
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
