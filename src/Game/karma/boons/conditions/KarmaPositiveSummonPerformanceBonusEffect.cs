public sealed class KarmaPositiveSummonPerformanceBonusEffect : KarmaPositiveTuningEffect
{
    public required float performanceBonus;

    protected override void Tune(HeroTuning tuning) => tuning.SummonPerformanceBonus += performanceBonus;

    public override object[] GetDescriptionArguments() => [Percent(performanceBonus)];
}
