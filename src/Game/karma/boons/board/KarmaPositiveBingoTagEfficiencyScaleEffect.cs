/// <summary>
/// Names Scale as the tag whose lines the base class strengthens.
/// </summary>
public sealed class KarmaPositiveBingoTagEfficiencyScaleEffect : KarmaPositiveBingoTagEfficiencyEffectBase
{
    public override BlessTag TargetTag => BlessTag.Scale;
}
