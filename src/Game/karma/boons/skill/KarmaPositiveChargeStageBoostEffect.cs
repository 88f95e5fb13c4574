public sealed class KarmaPositiveChargeStageBoostEffect : KarmaPositiveTuningEffect
{
    public int extraStageCount = 2;
    public float damageBonusPerStage = 0.2f;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.ChargeStageExtraCount += sign * extraStageCount;
        stats.ChargeStageDamageBonusPerStage += sign * damageBonusPerStage;
    }

    public override object[] GetDescriptionArguments() => [extraStageCount, Percent(damageBonusPerStage)];
}
