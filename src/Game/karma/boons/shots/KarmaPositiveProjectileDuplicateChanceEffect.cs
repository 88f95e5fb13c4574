public sealed class KarmaPositiveProjectileDuplicateChanceEffect : KarmaPositiveTuningEffect
{
    public float duplicateChance = 0.4f;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.ProjectileDuplicateChance += sign * duplicateChance;

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
