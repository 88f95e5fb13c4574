public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveTuningEffect
{
    public float bonusFraction = 0.2f;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.AreaAttackDamageMultiplier += sign * bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(bonusFraction >= 0, bonusFraction);
    }
}
