/// <summary>Steps and blows charge the skill.</summary>
public sealed class KarmaPositiveChargeGaugePassiveGainEffect : KarmaPositiveTuningEffect
{
    public required float gainSeconds;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.ChargeGaugePassiveGainSeconds = Math.Max(0, stats.ChargeGaugePassiveGainSeconds + sign * gainSeconds);

    public override object[] GetDescriptionArguments() => [gainSeconds];
}
