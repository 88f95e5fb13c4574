public sealed class KarmaPositiveDebuffDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void ApplyMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDamageMultiplier += factor - 1;

    protected override void RevertMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDamageMultiplier -= factor - 1;
}
