/// <summary>Steps and blows charge the skill.</summary>
public sealed class KarmaPositiveChargeGaugePassiveGainEffect : KarmaPositiveTuningEffect
{
    public required float gainSeconds;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    /// <summary>
    /// Handed over unrounded, unlike the seconds of the fixed charge times, so a fraction of a
    /// second still shows.
    /// </summary>
    public override object[] GetDescriptionArguments() => [gainSeconds];

    /// <summary>
    /// Adds, so several sources sum up.
    /// </summary>
    protected override void Tune(HeroTuning tuning) => tuning.ChargeGaugePassiveGainSeconds += gainSeconds;
}
