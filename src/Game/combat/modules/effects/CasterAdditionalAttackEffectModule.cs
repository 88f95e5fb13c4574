/// <summary>Lets the caster make another attack, at the targets of the effect.</summary>
public class CasterAdditionalAttackEffectModule : BaseEffectModule
{
    public required AttackData additionalAttack;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is { } caster && context.FindTargets() is { } targets)
            caster.AttackSystem.GenerateAttack(additionalAttack, caster, targetingResult: targets);
    }
}
