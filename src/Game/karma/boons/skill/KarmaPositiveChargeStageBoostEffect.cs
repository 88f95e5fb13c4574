public sealed class KarmaPositiveChargeStageBoostEffect : KarmaPositiveTuningEffect
{
    public required int extraStageCount;
    public required float damageBonusPerStage;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.ChargeStageExtraCount += sign * extraStageCount;
        stats.ChargeStageDamageBonusPerStage += sign * damageBonusPerStage;
    }

    public override object[] GetDescriptionArguments() => [extraStageCount, Percent(damageBonusPerStage)];
}
