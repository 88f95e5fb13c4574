/// <summary>
/// Names Time as the tag whose lines the base class strengthens.
/// </summary>
public sealed class KarmaPositiveBingoTagEfficiencyTimeEffect : KarmaPositiveBingoTagEfficiencyEffectBase
{
    public override BlessTag TargetTag => BlessTag.Time;
}
