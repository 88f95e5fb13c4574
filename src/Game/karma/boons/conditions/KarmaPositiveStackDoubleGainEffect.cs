public sealed class KarmaPositiveStackDoubleGainEffect : KarmaPositiveStackMetaChanceEffectBase
{
    protected override void AddChance(AttributeSystem stats, float delta) =>
        stats.StackDoubleGainChance = Math.Min(1, stats.StackDoubleGainChance + delta);

    protected override void RemoveChance(AttributeSystem stats, float delta) =>
        stats.StackDoubleGainChance = Math.Max(0, stats.StackDoubleGainChance - delta);
}
