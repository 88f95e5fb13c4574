public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveTuningEffect
{
    public float bonusFraction = 0.2f;

    protected override void Tune(AttributeSystem stats, int way) =>
        stats.AreaAttackDamageMultiplier += way * Math.Max(0, bonusFraction);

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];
}
