public sealed class KarmaPositiveSummonPerformanceBonusEffect : KarmaPositiveTuningEffect
{
    public float performanceBonus = 0.3f;

    protected override void Tune(AttributeSystem stats, int way) =>
        stats.SummonPerformanceBonus += way * performanceBonus;

    public override object[] GetDescriptionArguments() => [Percent(performanceBonus)];
}
