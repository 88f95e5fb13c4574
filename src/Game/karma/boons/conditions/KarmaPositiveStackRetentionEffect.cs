public sealed class KarmaPositiveStackRetentionEffect : KarmaPositiveStackMetaChanceEffectBase
{
    protected override void AddChance(AttributeSystem stats, float delta) => stats.StackRetentionChance += delta;

    protected override void RemoveChance(AttributeSystem stats, float delta) => stats.StackRetentionChance -= delta;
}
