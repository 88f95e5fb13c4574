/// <summary>How often a chest gives a blessing of that tier.</summary>
public sealed class TierWeightEntry
{
    public BlessUnlockTier tier;
    public float weight;
}
