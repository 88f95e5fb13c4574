public sealed class KarmaPositiveAttackBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusAttack;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Attack, bonusAttack, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [bonusAttack];
}
