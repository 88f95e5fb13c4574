/// <summary>Turns the even way of a foe into hops from cell to cell: it rests, then it jumps.</summary>
public static class MoonCollectGridHop
{
    /// <summary>How much of each beat a foe rests.</summary>
    public const float GroundedFraction = 0.2f;

    /// <summary>Nothing reads it: no foe is seen while a player's timing is measured.</summary>
    public const float CalibrationGroundedFraction = 0.44f;
    const float JumpCells = 0.3f;

    public static float JumpPhase(float logicalRemaining, int travelCells, float groundedFraction)
    {
        float gone = travelCells - logicalRemaining,
            part = gone - MathF.Floor(gone);
        return Math.Clamp((part - groundedFraction) / (1 - groundedFraction), 0, 1);
    }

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
