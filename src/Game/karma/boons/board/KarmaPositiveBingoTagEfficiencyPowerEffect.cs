/// <summary>
/// Names Power as the tag whose lines the base class strengthens.
/// </summary>
public sealed class KarmaPositiveBingoTagEfficiencyPowerEffect : KarmaPositiveBingoTagEfficiencyEffectBase
{
    public override BlessTag TargetTag => BlessTag.Power;
}
