public sealed class KarmaPositiveSummonDuplicateEffect : KarmaPositiveTuningEffect
{
    public required float duplicateChance,
        duplicatePerformance;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.SummonDuplicateChance += sign * duplicateChance;
        stats.SummonDuplicatePerformance += sign * duplicatePerformance;
    }

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
