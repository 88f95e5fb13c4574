public sealed class KarmaPositiveSummonDuplicateEffect : KarmaPositiveTuningEffect
{
    public float duplicateChance = 1,
        duplicatePerformance = 0.5f;

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.SummonDuplicateChance += way * duplicateChance;
        stats.SummonDuplicatePerformance += way * duplicatePerformance;
    }

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
