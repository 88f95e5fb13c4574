public sealed class KarmaPositiveSummonOutcomeRollEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(AttributeSystem stats, int sign) => stats.SummonOutcomeRollEnabled = sign > 0;

    public override object[] GetDescriptionArguments() =>
        [
            Percent(SummonKarmaPerformance.OutcomeGreatSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeFailurePenalty),
        ];
}
