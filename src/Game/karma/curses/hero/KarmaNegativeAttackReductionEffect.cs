public sealed class KarmaNegativeAttackReductionEffect : KarmaNegativeStatEffect
{
    public float reductionAmount = 5;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Attack, -MathF.Abs(reductionAmount), ModifierType.Const);

    public override object[] GetDescriptionArguments() => [reductionAmount];
}
