/// <summary>
/// Adds to the chance that stacks start from one.
/// </summary>
public sealed class KarmaPositiveStackStartValueEffect : KarmaPositiveStackMetaChanceEffectBase
{
    /// <summary>Changes nothing but the description.</summary>
    public required int displayStartStacks;

    /// <summary>
    /// Shows one less than the field holds: 2 appears as 1.
    /// </summary>
    public override object[] GetDescriptionArguments() => [displayStartStacks - 1];

    protected override void Tune(HeroTuning tuning) => tuning.StackStartFromOneChance += chance;
}
