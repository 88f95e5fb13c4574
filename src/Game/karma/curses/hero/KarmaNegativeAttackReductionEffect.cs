public sealed class KarmaNegativeAttackReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionAmount;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Attack, -MathF.Abs(reductionAmount), ModifierType.Const);

    public override object[] GetDescriptionArguments() => [reductionAmount];
}
