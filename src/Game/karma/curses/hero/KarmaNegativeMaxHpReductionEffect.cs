/// <summary>
/// Lowers health by a percent modifier, so reductionAmount is a fraction and not a number of health
/// points.
/// </summary>
public sealed class KarmaNegativeMaxHpReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionAmount;

    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.Hp, ModifierType.Percent, -MathF.Abs(reductionAmount));

    public override object[] GetDescriptionArguments() => [Percent(reductionAmount)];
}
