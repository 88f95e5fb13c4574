/// <summary>Steps and blows charge the skill.</summary>
public sealed class KarmaPositiveChargeGaugePassiveGainEffect : KarmaPositiveTuningEffect
{
    public float gainSeconds = 0.2f;

    /// <summary>These two have no skill that charges.</summary>
    public override bool IsAvailableForPlayerType(PlayerType playerType) => playerType is not (PlayerType.Archer or PlayerType.Silvia);

    protected override void Tune(AttributeSystem stats, int way) => stats.ChargeGaugePassiveGainSeconds = Math.Max(0, stats.ChargeGaugePassiveGainSeconds + way * gainSeconds);
    public override object[] GetDescriptionArguments() => [gainSeconds];
}
