/// <summary>Makes it easier to gather stacks.</summary>
public abstract class KarmaPositiveStackMetaChanceEffectBase : KarmaPositiveTuningEffect
{
    public required float chance;

    public override object[] GetDescriptionArguments() => [Percent(chance)];

    protected abstract void AddChance(AttributeSystem stats, float delta);
    protected abstract void RemoveChance(AttributeSystem stats, float delta);

    protected sealed override void Tune(AttributeSystem stats, int sign)
    {
        if (sign > 0)
            AddChance(stats, chance);
        else
            RemoveChance(stats, chance);
    }
}
