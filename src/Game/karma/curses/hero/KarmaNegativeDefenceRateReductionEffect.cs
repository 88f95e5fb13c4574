public sealed class KarmaNegativeDefenceRateReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.DefenceRate, -MathF.Abs(reductionRate), ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
