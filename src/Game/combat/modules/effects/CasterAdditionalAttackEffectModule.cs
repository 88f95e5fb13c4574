/// <summary>Makes the caster use another attack on the targets of this effect.</summary>
public class CasterAdditionalAttackEffectModule : BaseEffectModule
{
    public required AttackData additionalAttack;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is { } caster && context.FindTargets() is { } targets)
            caster.AttackSystem.GenerateAttack(additionalAttack, caster, targetingResult: targets);
    }
}
