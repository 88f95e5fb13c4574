/// <summary>Makes a whole class of effects stronger.</summary>
public abstract class KarmaPositiveMetaMultiplierEffect : KarmaPositiveTuningEffect
{
    public required float bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(bonusFraction >= 0, bonusFraction);
    }

    /// <param name="factor">1.3 for three tenths more.</param>
    protected abstract void ApplyMultiplier(AttributeSystem stats, float factor);
    protected abstract void RevertMultiplier(AttributeSystem stats, float factor);

    protected sealed override void Tune(AttributeSystem stats, int sign)
    {
        float factor = 1 + bonusFraction;
        if (sign > 0)
            ApplyMultiplier(stats, factor);
        else
            RevertMultiplier(stats, factor);
    }
}
