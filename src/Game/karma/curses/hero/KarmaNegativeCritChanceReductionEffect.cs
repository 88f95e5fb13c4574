public sealed class KarmaNegativeCritChanceReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.CriticalRate, -MathF.Abs(reductionRate * 100), ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
