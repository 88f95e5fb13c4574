/// <summary>One blessing on the raid board.</summary>
public sealed class BorderBlockadeRaidBlessPlacement
{
    public int blessItemId;
    public BlessTag fixedTag;

    /// <summary>From 0 to 8, row by row.</summary>
    public int slotIndex;
}
