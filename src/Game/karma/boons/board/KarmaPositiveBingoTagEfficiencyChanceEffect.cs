/// <summary>
/// Names Chance as the tag whose lines the base class strengthens.
/// </summary>
public sealed class KarmaPositiveBingoTagEfficiencyChanceEffect : KarmaPositiveBingoTagEfficiencyEffectBase
{
    public override BlessTag TargetTag => BlessTag.Chance;
}
