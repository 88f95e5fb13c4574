public sealed class KarmaNegativeAttackSpeedReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Apply(Player player)
    {
        ApplyStatModifier(player, StatType.AttackSpeed, -MathF.Abs(reductionRate), ModifierType.Percent);
        ApplyStatModifier(player, StatType.MoveSpeed, -MathF.Abs(reductionRate), ModifierType.Percent);
    }

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
