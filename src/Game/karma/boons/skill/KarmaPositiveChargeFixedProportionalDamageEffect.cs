/// <summary>The skill always takes as long. The quicker it was before, the harder it strikes.</summary>
public sealed class KarmaPositiveChargeFixedProportionalDamageEffect : KarmaPositiveTuningEffect
{
    public float fixedChargeSeconds = 2;

    protected override void Tune(AttributeSystem stats, int way)
    {
        if (way > 0)
            stats.ChargeFixedSkillDamageMultiplier = 0;
        stats.ChargeSkillDamageFromTimeRatio = way > 0;
        stats.ChargeFixedUnitTimeSeconds = Own(stats.ChargeFixedUnitTimeSeconds, fixedChargeSeconds, way);
    }

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(fixedChargeSeconds)];
}
