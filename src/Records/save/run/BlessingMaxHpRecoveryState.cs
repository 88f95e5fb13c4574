/// <summary>The bonus to the highest health that a blessing has already given, so that it heals only once.</summary>
public sealed class BlessingMaxHpRecoveryState
{
    public bool initialized;
    public float maximumConstant;
    public float maximumPercent;

    /// <summary>How much more that is than ever before. The first time there is no before.</summary>
    public void Record(float constant, float percent, out float newConstant, out float newPercent)
    {
        newConstant = initialized ? Math.Max(0, constant - maximumConstant) : 0;
        newPercent = initialized ? Math.Max(0, percent - maximumPercent) : 0;
        maximumConstant = initialized ? Math.Max(maximumConstant, constant) : constant;
        maximumPercent = initialized ? Math.Max(maximumPercent, percent) : percent;
        initialized = true;
    }

    public BlessingMaxHpRecoveryState Clone() => (BlessingMaxHpRecoveryState)MemberwiseClone();
}
