public sealed class KarmaPositiveAreaCenterDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void ApplyMultiplier(AttributeSystem stats, float factor) =>
        stats.AreaAttackCenterDamageMultiplier *= factor;

    protected override void RevertMultiplier(AttributeSystem stats, float factor) =>
        stats.AreaAttackCenterDamageMultiplier /= factor;
}
