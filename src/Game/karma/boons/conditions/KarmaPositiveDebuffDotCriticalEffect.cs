/// <summary>
/// Lets debuffs strike critically by setting a flag. The flag has no strength, so a second card
/// would add nothing.
/// </summary>
public sealed class KarmaPositiveDebuffDotCriticalEffect : KarmaPositiveTuningEffect
{
    /// <summary>Changes nothing but the description.</summary>
    public required int displayPercent;

    public override object[] GetDescriptionArguments() => [displayPercent];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Status;

    protected override void Tune(HeroTuning tuning) => tuning.DebuffPossibleCritical = true;
}
