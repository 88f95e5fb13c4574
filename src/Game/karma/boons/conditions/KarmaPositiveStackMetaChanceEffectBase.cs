/// <summary>Makes it easier to gather stacks.</summary>
public abstract class KarmaPositiveStackMetaChanceEffectBase : KarmaPositiveTuningEffect
{
    /// <summary>
    /// A fraction, shown as a percentage. Each subclass adds it to a tuning value of its own.
    /// </summary>
    public required float chance;

    public override object[] GetDescriptionArguments() => [Percent(chance)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Stack;
}
