/// <summary>Attacks on an area strike once more, but each time more weakly.</summary>
public sealed class KarmaPositiveAreaAttackRepeatEffect : KarmaPositiveTuningEffect
{
    /// <summary>
    /// May be negative, since only the repeat count is checked: -0.3 turns a multiplier of 1 into
    /// 0.7. The description shows it without its sign.
    /// </summary>
    public required float areaDamageBonusFraction;
    public required int extraRepeatCount;

    /// <summary>
    /// The second number counts the first strike too: 1 extra repeat is shown as 2.
    /// </summary>
    public override object[] GetDescriptionArguments() =>
        [Percent(Math.Abs(areaDamageBonusFraction)), extraRepeatCount + 1];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(extraRepeatCount >= 0, extraRepeatCount);
    }

    protected override BlessSourceTag Strengthens => BlessSourceTag.Area;

    protected override void Tune(HeroTuning tuning)
    {
        tuning.AreaAttackDamageMultiplier += areaDamageBonusFraction;
        tuning.AreaAttackExtraRepeatCount += extraRepeatCount;
    }
}
