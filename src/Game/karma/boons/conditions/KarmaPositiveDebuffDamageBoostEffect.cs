/// <summary>
/// Adds to the damage multiplier of debuffs, so cards sum: two of 0.2 add 0.4.
/// </summary>
public sealed class KarmaPositiveDebuffDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Status;

    protected override void Tune(HeroTuning tuning) => tuning.DebuffDamageMultiplier += bonusFraction;
}
