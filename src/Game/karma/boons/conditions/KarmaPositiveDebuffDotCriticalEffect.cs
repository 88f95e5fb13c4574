public sealed class KarmaPositiveDebuffDotCriticalEffect : KarmaPositiveTuningEffect
{
    /// <summary>Changes nothing but the description.</summary>
    public required int displayPercent;

    protected override void Tune(AttributeSystem stats, int sign) => stats.DebuffPossibleCritical = sign > 0;

    public override object[] GetDescriptionArguments() => [displayPercent];
}
