/// <summary>The effects of walls, pots and the floor.</summary>
public enum EnviormentEffectType
{
    BreakWall = 1001,
    BreakPot = 1002,
    BreakSkull = 1003,
    PointAttack = 1004,
    FloorGuide = 1005,

    /// <summary>Ends the list; never an effect.</summary>
    Total = 1006,
}
