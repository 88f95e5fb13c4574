/// <summary>
/// Adds to the multiplier for damage over time alone, so several cards sum up.
/// </summary>
public sealed class KarmaPositiveDebuffDotDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Status;

    protected override void Tune(HeroTuning tuning) => tuning.DebuffDotDamageMultiplier += bonusFraction;
}
