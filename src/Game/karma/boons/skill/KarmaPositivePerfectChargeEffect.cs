/// <summary>The skill strikes harder when the player lets go just as a stage of its charge is full.</summary>
public sealed class KarmaPositivePerfectChargeEffect : KarmaPositiveTuningEffect
{
    public required float perfectChargeWindow,
        perfectChargeDamageBonus;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(perfectChargeWindow * 1000), Percent(perfectChargeDamageBonus)];

    protected override void Tune(HeroTuning tuning)
    {
        tuning.PerfectChargeWindowSeconds = perfectChargeWindow;
        tuning.PerfectChargeDamageBonus = perfectChargeDamageBonus;
    }
}
