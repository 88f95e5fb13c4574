/// <summary>Whoever lets go just as a stage is full strikes harder.</summary>
public sealed class KarmaPositivePerfectChargeEffect : KarmaPositiveTuningEffect
{
    public float perfectChargeWindow = 0.05f,
        perfectChargeDamageBonus = 0.5f;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.PerfectChargeWindowSeconds = Own(stats.PerfectChargeWindowSeconds, perfectChargeWindow, way);
        stats.PerfectChargeDamageBonus = Own(stats.PerfectChargeDamageBonus, perfectChargeDamageBonus, way);
    }

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(perfectChargeWindow * 1000), Percent(perfectChargeDamageBonus)];
}
