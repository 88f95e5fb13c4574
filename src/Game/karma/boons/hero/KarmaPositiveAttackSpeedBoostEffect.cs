/// <summary>
/// Raises attack speed and move speed by the same percentage, so the single number in the
/// description stands for both.
/// </summary>
public sealed class KarmaPositiveAttackSpeedBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusAttackSpeed;

    public override void Begin(WorkingCard card)
    {
        card.SetStat(StatType.AttackSpeed, ModifierType.Percent, bonusAttackSpeed);
        card.SetStat(StatType.MoveSpeed, ModifierType.Percent, bonusAttackSpeed);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusAttackSpeed)];
}
