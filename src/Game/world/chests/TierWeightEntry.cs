/// <summary>How often a chest gives a blessing of this tier, compared with the others.</summary>
public sealed class TierWeightEntry
{
    public BlessUnlockTier tier;
    public float weight;
}
