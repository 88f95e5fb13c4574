public sealed class KarmaPositiveAttackSpeedBoostEffect : KarmaPositiveStatBoostEffect
{
    public float bonusAttackSpeed = 0.1f;

    public override void Apply(Player player)
    {
        ApplyStatModifier(player, StatType.AttackSpeed, bonusAttackSpeed, ModifierType.Percent);
        ApplyStatModifier(player, StatType.MoveSpeed, bonusAttackSpeed, ModifierType.Percent);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusAttackSpeed)];
}
