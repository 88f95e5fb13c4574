public sealed class KarmaPositiveSummonOutcomeRollEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(HeroTuning tuning) => tuning.SummonOutcomeRollEnabled = true;

    public override object[] GetDescriptionArguments() =>
        [
            Percent(SummonKarmaPerformance.OutcomeGreatSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeFailurePenalty),
        ];
}
