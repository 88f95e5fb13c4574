/// <summary>
/// The rules move a foe evenly along its lane. For the eye, this turns the way into hops: on each cell the foe rests
/// for a moment and then jumps to the next.
/// </summary>
public static class MoonCollectGridHop
{
    /// <summary>The part of each hop in which the foe rests.</summary>
    public const float GroundedFraction = 0.2f;

    /// <summary>Nothing reads it: no foe is seen while a player's timing is measured.</summary>
    public const float CalibrationGroundedFraction = 0.44f;
    const float JumpCells = 0.3f;

    /// <summary>How much of the present jump is over, from 0 to 1. 0 while the foe rests.</summary>
    /// <param name="logicalRemaining">The cells left to the hero by the rules.</param>
    public static float JumpPhase(float logicalRemaining, int travelCells, float groundedFraction)
    {
        float gone = travelCells - logicalRemaining,
            part = gone - MathF.Floor(gone);
        return Math.Clamp((part - groundedFraction) / (1 - groundedFraction), 0, 1);
    }

    /// <summary>The cells left to the hero as they are seen.</summary>
    public static float RemainingCells(float logicalRemaining, int travelCells, float groundedFraction)
    {
        logicalRemaining = Math.Clamp(logicalRemaining, 0, travelCells);
        return travelCells
            - MathF.Floor(travelCells - logicalRemaining)
            - MathF.Sin(JumpPhase(logicalRemaining, travelCells, groundedFraction) * MathF.PI / 2);
    }

    /// <summary>How high a foe is above the ground, in cells.</summary>
    public static float Height(float jumpPhase) => JumpCells * (1 - (2 * jumpPhase - 1) * (2 * jumpPhase - 1));
}
