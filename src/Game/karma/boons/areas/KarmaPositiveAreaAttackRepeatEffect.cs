/// <summary>Areas strike once more, but each time more weakly.</summary>
public sealed class KarmaPositiveAreaAttackRepeatEffect : KarmaPositiveTuningEffect
{
    public float areaDamageBonusFraction = -0.3f;
    public int extraRepeatCount = 1;

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.AreaAttackDamageMultiplier += way * areaDamageBonusFraction;
        stats.AreaAttackExtraRepeatCount = Math.Max(
            0,
            stats.AreaAttackExtraRepeatCount + way * Math.Max(0, extraRepeatCount)
        );
    }

    public override object[] GetDescriptionArguments() =>
        [Percent(Math.Abs(areaDamageBonusFraction)), extraRepeatCount + 1];
}
