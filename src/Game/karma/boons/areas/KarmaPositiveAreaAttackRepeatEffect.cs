/// <summary>Areas strike once more, but each time more weakly.</summary>
public sealed class KarmaPositiveAreaAttackRepeatEffect : KarmaPositiveTuningEffect
{
    public float areaDamageBonusFraction = -0.3f;
    public int extraRepeatCount = 1;

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.AreaAttackDamageMultiplier += way * areaDamageBonusFraction;
        stats.AreaAttackExtraRepeatCount = Math.Max(0, stats.AreaAttackExtraRepeatCount + way * extraRepeatCount);
    }

    public override object[] GetDescriptionArguments() =>
        [Percent(Math.Abs(areaDamageBonusFraction)), extraRepeatCount + 1];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(extraRepeatCount >= 0, extraRepeatCount);
    }
}
