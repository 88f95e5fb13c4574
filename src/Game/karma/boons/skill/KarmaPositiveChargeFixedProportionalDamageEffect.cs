/// <summary>The skill always charges for the same time. The quicker it was before, the harder it strikes.</summary>
public sealed class KarmaPositiveChargeFixedProportionalDamageEffect : KarmaPositiveEffect
{
    public required float fixedChargeSeconds;

    public override void Apply(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.ChargeFixedSkillDamageMultiplier = 0;
        stats.ChargeSkillDamageFromTimeRatio = true;
        stats.ChargeFixedUnitTimeSeconds = fixedChargeSeconds;
    }

    public override void CleanUp(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.ChargeSkillDamageFromTimeRatio = false;
        stats.ChargeFixedUnitTimeSeconds = TakeBack(stats.ChargeFixedUnitTimeSeconds, fixedChargeSeconds);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(fixedChargeSeconds)];
}
