public sealed class KarmaPositiveAttackBoostEffect : KarmaPositiveStatBoostEffect
{
    public float bonusAttack = 5;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Attack, bonusAttack, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [bonusAttack];
}
