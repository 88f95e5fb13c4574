public sealed class KarmaNegativeDefenceRateReductionEffect : KarmaNegativeStatEffect
{
    public float reductionRate = 0.1f;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.DefenceRate, -MathF.Abs(reductionRate), ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
