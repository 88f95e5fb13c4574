public sealed class KarmaPositiveProjectileDuplicateChanceEffect : KarmaPositiveTuningEffect
{
    public required float duplicateChance;

    protected override void Tune(HeroTuning tuning) => tuning.ProjectileDuplicateChance += duplicateChance;

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];
}
