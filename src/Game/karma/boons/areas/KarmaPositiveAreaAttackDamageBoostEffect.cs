public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void Tune(HeroTuning tuning) => tuning.AreaAttackDamageMultiplier += bonusFraction;
}
