public sealed class KarmaPositiveDebuffDurationBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    protected override void ApplyMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDurationMultiplier *= factor;

    protected override void RevertMultiplier(AttributeSystem stats, float factor) =>
        stats.DebuffDurationMultiplier /= factor;
}
