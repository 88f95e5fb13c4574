/// <summary>The bonus to the highest health that a blessing has already given, so that it heals only once.</summary>
public sealed class BlessingMaxHpRecoveryState
{
    public bool initialized;
    public float maximumConstant;
    public float maximumPercent;

    public BlessingMaxHpRecoveryState Clone() => (BlessingMaxHpRecoveryState)MemberwiseClone();
}
