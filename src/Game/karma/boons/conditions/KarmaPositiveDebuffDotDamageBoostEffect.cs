public sealed class KarmaPositiveDebuffDotDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void Tune(HeroTuning tuning) => tuning.DebuffDotDamageMultiplier += bonusFraction;
}
