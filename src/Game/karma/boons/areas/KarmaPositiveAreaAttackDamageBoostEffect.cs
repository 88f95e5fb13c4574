public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveTuningEffect
{
    public required float bonusFraction;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.AreaAttackDamageMultiplier += sign * bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(bonusFraction >= 0, bonusFraction);
    }
}
