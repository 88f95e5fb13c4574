/// <summary>
/// Gives a hero more stages of charge and more damage for each stage. Both are added to the tuning
/// and so stack with other sources; whoever charges no skill can't have it.
/// </summary>
public sealed class KarmaPositiveChargeStageBoostEffect : KarmaPositiveTuningEffect
{
    public required int extraStageCount;
    public required float damageBonusPerStage;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    public override object[] GetDescriptionArguments() => [extraStageCount, Percent(damageBonusPerStage)];

    protected override void Tune(HeroTuning tuning)
    {
        tuning.ChargeStageExtraCount += extraStageCount;
        tuning.ChargeStageDamageBonusPerStage += damageBonusPerStage;
    }
}
