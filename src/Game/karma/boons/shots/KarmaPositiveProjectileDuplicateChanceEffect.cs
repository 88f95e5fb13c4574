public sealed class KarmaPositiveProjectileDuplicateChanceEffect : KarmaPositiveTuningEffect
{
    public required float duplicateChance;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.ProjectileDuplicateChance += sign * duplicateChance;

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
