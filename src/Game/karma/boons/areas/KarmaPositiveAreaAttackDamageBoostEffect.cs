/// <summary>
/// Adds its fraction to the hero's area damage multiplier, so 0.2 turns 1 into 1.2.
/// </summary>
public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Area;

    protected override void Tune(HeroTuning tuning) => tuning.AreaAttackDamageMultiplier += bonusFraction;
}
