/// <summary>A karma card that the hero took: a gift, and often a curse that wears off with the floors.</summary>
public sealed class KarmaCardSaveData
{
    public string? positiveId;
    public string? negativeId;
    public int grade;

    /// <summary>0 or less means without end.</summary>
    public int negativeDurationFloors;
    public int negativeElapsedFloors;
    public bool negativePurified;
    public int negativeLastProgressFloor;

    public bool HasActiveNegative => !negativePurified && !string.IsNullOrEmpty(negativeId);

    /// <summary>Null for one without end.</summary>
    public int? NegativeFloorsLeft =>
        negativeDurationFloors <= 0
            ? null
            : negativeDurationFloors - Math.Clamp(negativeElapsedFloors, 0, negativeDurationFloors);

    public bool IsNegativeActiveAtFloor(int targetFloor)
    {
        if (!HasActiveNegative)
            return false;
        if (negativeDurationFloors <= 0)
            return true;
        long ahead = Math.Max(0, (long)targetFloor - negativeLastProgressFloor);
        return negativeElapsedFloors + ahead < negativeDurationFloors;
    }

    /// <summary>Counts the floors walked since the last call; false when there was nothing to count.</summary>
    public bool AdvanceNegativeFloor(int fromFloor, int toFloor)
    {
        if (!HasActiveNegative || negativeDurationFloors <= 0)
            return false;
        if (fromFloor >= toFloor || negativeLastProgressFloor >= toFloor)
            return false;

        // From the later of the two, or a floor that is entered twice would count twice.
        long elapsed = negativeElapsedFloors + ((long)toFloor - Math.Max(negativeLastProgressFloor, fromFloor));
        negativeElapsedFloors = (int)Math.Min(elapsed, negativeDurationFloors);
        negativeLastProgressFloor = toFloor;
        if (elapsed >= negativeDurationFloors)
            negativePurified = true;
        return true;
    }
}
