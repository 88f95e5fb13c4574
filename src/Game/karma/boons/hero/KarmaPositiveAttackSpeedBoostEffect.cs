public sealed class KarmaPositiveAttackSpeedBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusAttackSpeed;

    public override void Apply(Player player)
    {
        ApplyStatModifier(player, StatType.AttackSpeed, bonusAttackSpeed, ModifierType.Percent);
        ApplyStatModifier(player, StatType.MoveSpeed, bonusAttackSpeed, ModifierType.Percent);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusAttackSpeed)];
}
