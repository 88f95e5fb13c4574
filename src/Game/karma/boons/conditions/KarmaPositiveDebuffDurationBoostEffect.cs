/// <summary>
/// Multiplies the duration of debuffs, so cards compound: two of 0.5 give 2.25 times.
/// </summary>
public sealed class KarmaPositiveDebuffDurationBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Status;

    protected override void Tune(HeroTuning tuning) => tuning.DebuffDurationMultiplier *= 1 + bonusFraction;
}
