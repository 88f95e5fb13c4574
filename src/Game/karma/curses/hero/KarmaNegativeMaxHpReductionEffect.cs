public sealed class KarmaNegativeMaxHpReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionAmount;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Hp, -MathF.Abs(reductionAmount), ModifierType.Percent);

    public override object[] GetDescriptionArguments() => [Percent(reductionAmount)];
}
