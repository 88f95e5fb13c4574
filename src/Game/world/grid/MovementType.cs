/// <summary>What a mover can cross.</summary>
public enum MovementType
{
    Ground = 0,
    Flying = 1,

    /// <summary>Flies only over open ground, such as chasms.</summary>
    FlyingOnly = 2,

    // The same, but gliding instead of hopping from cell to cell.
    SlideGround = 3,
    SlideFlying = 4,
    SlideFlyingOnly = 5,
}

public static class MovementTypePassRules
{
    public static bool UsesGroundWalkableTiles(MovementType moveType) =>
        moveType is MovementType.Ground or MovementType.SlideGround;
}
