/// <summary>
/// Takes reductionRate off the defence rate as a constant, unscaled: both 0.1 and -0.1 take off
/// 0.1.
/// </summary>
public sealed class KarmaNegativeDefenceRateReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.DefenceRate, ModifierType.Const, -MathF.Abs(reductionRate));

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
