public sealed class KarmaPositiveSummonDuplicateEffect : KarmaPositiveTuningEffect
{
    public float duplicateChance = 1,
        duplicatePerformance = 0.5f;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.SummonDuplicateChance += sign * duplicateChance;
        stats.SummonDuplicatePerformance += sign * duplicatePerformance;
    }

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
