public sealed class KarmaPositiveSummonPerformanceBonusEffect : KarmaPositiveTuningEffect
{
    public float performanceBonus = 0.3f;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.SummonPerformanceBonus += sign * performanceBonus;

    public override object[] GetDescriptionArguments() => [Percent(performanceBonus)];
}
