public sealed class KarmaPositiveDebuffDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void Tune(HeroTuning tuning) => tuning.DebuffDamageMultiplier += bonusFraction;
}
