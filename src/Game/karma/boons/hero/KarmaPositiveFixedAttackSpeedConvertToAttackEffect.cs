/// <summary>The hero's speeds are fixed, and all that would make him faster makes him stronger.</summary>
public sealed class KarmaPositiveFixedAttackSpeedConvertToAttackEffect : KarmaPositiveTuningEffect
{
    public required float fixedActionSpeedRatio,
        conversionRate;

    public override object[] GetDescriptionArguments() => [Percent(fixedActionSpeedRatio), Percent(conversionRate)];

    /// <summary>Without extra speed there is nothing to convert.</summary>
    protected override bool IsWorthIt =>
        GameManager.Instance.ActivePlayer is not { } hero || Math.Max(hero.MoveSpeed, hero.AttackSpeed) > 1;

    protected override void Tune(HeroTuning tuning)
    {
        (tuning.FixedMoveSpeedRatio, tuning.FixedAttackSpeedRatio) = (fixedActionSpeedRatio, fixedActionSpeedRatio);
        // A weaker card takes nothing from a stronger one.
        tuning.MoveSpeedOvercapToAttackConversionRate = Math.Max(
            tuning.MoveSpeedOvercapToAttackConversionRate,
            conversionRate
        );
        tuning.AttackSpeedOvercapToAttackConversionRate = Math.Max(
            tuning.AttackSpeedOvercapToAttackConversionRate,
            conversionRate
        );
    }
}
