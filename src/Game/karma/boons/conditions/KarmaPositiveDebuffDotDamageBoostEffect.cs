public sealed class KarmaPositiveDebuffDotDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void ApplyMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDotDamageMultiplier += factor - 1;

    protected override void RevertMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDotDamageMultiplier -= factor - 1;
}
