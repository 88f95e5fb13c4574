/// <summary>The hero's speeds are fixed, and all that would make him faster makes him stronger.</summary>
public sealed class KarmaPositiveFixedAttackSpeedConvertToAttackEffect : KarmaPositiveEffect
{
    public required float fixedActionSpeedRatio,
        conversionRate;

    public override void Apply(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        (stats.FixedMoveSpeedRatio, stats.FixedAttackSpeedRatio) = (fixedActionSpeedRatio, fixedActionSpeedRatio);
        // A weaker card takes nothing from a stronger one.
        stats.MoveSpeedOvercapToAttackConversionRate = Math.Max(
            stats.MoveSpeedOvercapToAttackConversionRate,
            conversionRate
        );
        stats.AttackSpeedOvercapToAttackConversionRate = Math.Max(
            stats.AttackSpeedOvercapToAttackConversionRate,
            conversionRate
        );
        stats.SetDirty();
    }

    /// <summary>Leaves what another card has set since then.</summary>
    public override void CleanUp(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.FixedMoveSpeedRatio = TakeBack(stats.FixedMoveSpeedRatio, fixedActionSpeedRatio);
        stats.FixedAttackSpeedRatio = TakeBack(stats.FixedAttackSpeedRatio, fixedActionSpeedRatio);
        stats.MoveSpeedOvercapToAttackConversionRate = TakeBack(
            stats.MoveSpeedOvercapToAttackConversionRate,
            conversionRate
        );
        stats.AttackSpeedOvercapToAttackConversionRate = TakeBack(
            stats.AttackSpeedOvercapToAttackConversionRate,
            conversionRate
        );
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(fixedActionSpeedRatio), Percent(conversionRate)];
}
