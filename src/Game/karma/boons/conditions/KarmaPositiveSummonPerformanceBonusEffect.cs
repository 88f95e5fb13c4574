/// <summary>
/// Adds to the performance of summons, so several cards sum: two of 0.1 give 0.2 more.
/// </summary>
public sealed class KarmaPositiveSummonPerformanceBonusEffect : KarmaPositiveTuningEffect
{
    public required float performanceBonus;

    public override object[] GetDescriptionArguments() => [Percent(performanceBonus)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Summon;

    protected override void Tune(HeroTuning tuning) => tuning.SummonPerformanceBonus += performanceBonus;
}
