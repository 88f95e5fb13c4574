/// <summary>
/// Adds to the chance that a projectile is duplicated, so cards sum: two of 0.15 give 0.3 more.
/// </summary>
public sealed class KarmaPositiveProjectileDuplicateChanceEffect : KarmaPositiveTuningEffect
{
    public required float duplicateChance;

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;

    protected override void Tune(HeroTuning tuning) => tuning.ProjectileDuplicateChance += duplicateChance;
}
