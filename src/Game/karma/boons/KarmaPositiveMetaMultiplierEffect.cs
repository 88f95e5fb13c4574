/// <summary>Makes a whole class of effects stronger.</summary>
public abstract class KarmaPositiveMetaMultiplierEffect : KarmaPositiveTuningEffect
{
    /// <summary>
    /// A fraction, not a percentage: 0.25 is a quarter. Subclasses add it to a multiplier, or
    /// multiply by 1 plus it.
    /// </summary>
    public required float bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(bonusFraction >= 0, bonusFraction);
    }
}
