/// <summary>
/// Switches on the outcome roll of summons. The card has no numbers of its own: the description
/// reads them from SummonKarmaPerformance, and so follows changes there.
/// </summary>
public sealed class KarmaPositiveSummonOutcomeRollEffect : KarmaPositiveTuningEffect
{
    public override object[] GetDescriptionArguments() =>
        [
            Percent(SummonKarmaPerformance.OutcomeGreatSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeSuccessBonus),
            Percent(SummonKarmaPerformance.OutcomeFailurePenalty),
        ];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Summon;

    protected override void Tune(HeroTuning tuning) => tuning.SummonOutcomeRollEnabled = true;
}
