/// <summary>The skill always charges for the same time. The quicker it was before, the harder it strikes.</summary>
public sealed class KarmaPositiveChargeFixedProportionalDamageEffect : KarmaPositiveTuningEffect
{
    public required float fixedChargeSeconds;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(fixedChargeSeconds)];

    protected override void Tune(HeroTuning tuning)
    {
        tuning.ChargeSkillDamageFromTimeRatio = true;
        tuning.ChargeFixedUnitTimeSeconds = fixedChargeSeconds;
    }
}
