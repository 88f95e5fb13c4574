/// <summary>
/// Slows attack and movement by the same rate, forced below zero by Abs, so the one number in the
/// description covers both.
/// </summary>
public sealed class KarmaNegativeAttackSpeedReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionRate;

    public override void Begin(WorkingCard card)
    {
        card.SetStat(StatType.AttackSpeed, ModifierType.Percent, -MathF.Abs(reductionRate));
        card.SetStat(StatType.MoveSpeed, ModifierType.Percent, -MathF.Abs(reductionRate));
    }

    public override object[] GetDescriptionArguments() => [Percent(reductionRate)];
}
