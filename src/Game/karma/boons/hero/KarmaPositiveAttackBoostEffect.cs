/// <summary>
/// Adds a constant to attack. The description asks GainOfHero for its number instead of showing a
/// percentage.
/// </summary>
public sealed class KarmaPositiveAttackBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusAttack;

    public override void Begin(WorkingCard card) => card.SetStat(StatType.Attack, ModifierType.Const, bonusAttack);

    public override object[] GetDescriptionArguments() => [GainOfHero(StatType.Attack, bonusAttack)];
}
