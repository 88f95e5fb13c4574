/// <summary>The bonus to the highest health that a blessing has already given, so that it heals only once.</summary>
public sealed class BlessingMaxHpRecoveryState
{
    public bool initialized;
    public float maximumConstant;
    public float maximumPercent;

    /// <summary>Tells by how much the bonus exceeds all earlier ones. The first bonus is no increase.</summary>
    public void Record(float constant, float percent, out float newConstant, out float newPercent)
    {
        if (!initialized)
            (initialized, maximumConstant, maximumPercent) = (true, constant, percent);
        newConstant = Math.Max(0, constant - maximumConstant);
        newPercent = Math.Max(0, percent - maximumPercent);
        maximumConstant = Math.Max(maximumConstant, constant);
        maximumPercent = Math.Max(maximumPercent, percent);
    }

    public BlessingMaxHpRecoveryState Clone() => (BlessingMaxHpRecoveryState)MemberwiseClone();
}
