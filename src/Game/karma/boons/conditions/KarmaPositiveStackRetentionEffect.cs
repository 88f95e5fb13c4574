/// <summary>
/// Adds to the chance that stacks are kept, so cards sum.
/// </summary>
public sealed class KarmaPositiveStackRetentionEffect : KarmaPositiveStackMetaChanceEffectBase
{
    protected override void Tune(HeroTuning tuning) => tuning.StackRetentionChance += chance;
}
