/// <summary>
/// Multiplies the damage multiplier for the centre of areas, so bonuses compound: 0.5 turns 1.2
/// into 1.8.
/// </summary>
public sealed class KarmaPositiveAreaCenterDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Area;

    protected override void Tune(HeroTuning tuning) => tuning.AreaAttackCenterDamageMultiplier *= 1 + bonusFraction;
}
