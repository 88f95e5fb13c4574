public sealed class KarmaPositiveSummonPerformanceBonusEffect : KarmaPositiveTuningEffect
{
    public required float performanceBonus;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.SummonPerformanceBonus += sign * performanceBonus;

    public override object[] GetDescriptionArguments() => [Percent(performanceBonus)];
}
