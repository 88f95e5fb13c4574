public sealed class KarmaPositiveSummonOutcomeRollEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(AttributeSystem stats, int way) => stats.SummonOutcomeRollEnabled = way > 0;

    public override object[] GetDescriptionArguments() =>
        [
            Percent(SummonKarmaPerformance.OutcomeGreatSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeFailurePenalty),
        ];
}
