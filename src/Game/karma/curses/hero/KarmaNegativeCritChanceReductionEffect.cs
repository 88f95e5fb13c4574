/// <summary>
/// Takes a constant off the critical rate, scaled from a fraction to points: 0.1 takes off 10.
/// </summary>
public sealed class KarmaNegativeCritChanceReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.CriticalRate, ModifierType.Const, -MathF.Abs(reductionRate * 100));

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
