/// <summary>Whoever lets go just as a stage is full strikes harder.</summary>
public sealed class KarmaPositivePerfectChargeEffect : KarmaPositiveTuningEffect
{
    public float perfectChargeWindow = 0.05f, perfectChargeDamageBonus = 0.5f;

    /// <summary>These two have no skill that charges.</summary>
    public override bool IsAvailableForPlayerType(PlayerType playerType) => playerType is not (PlayerType.Archer or PlayerType.Silvia);

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.PerfectChargeWindowSeconds = Own(stats.PerfectChargeWindowSeconds, perfectChargeWindow, way);
        stats.PerfectChargeDamageBonus = Own(stats.PerfectChargeDamageBonus, perfectChargeDamageBonus, way);
    }

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(perfectChargeWindow * 1000), Percent(perfectChargeDamageBonus)];
}
