/// <summary>
/// Lowers attack by a constant whichever sign reductionAmount has, and negates the hero's computed
/// gain to describe the loss.
/// </summary>
public sealed class KarmaNegativeAttackReductionEffect : KarmaNegativeStatEffect
{
    public required float reductionAmount;

    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.Attack, ModifierType.Const, -MathF.Abs(reductionAmount));

    public override object[] GetDescriptionArguments() => [-GainOfHero(StatType.Attack, -MathF.Abs(reductionAmount))];
}
