/// <summary>
/// Adds to the chance that a stack gain counts double.
/// </summary>
public sealed class KarmaPositiveStackDoubleGainEffect : KarmaPositiveStackMetaChanceEffectBase
{
    protected override void Tune(HeroTuning tuning) => tuning.StackDoubleGainChance += chance;
}
