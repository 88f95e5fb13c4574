/// <summary>Lets the caster make another attack, at the targets of the effect.</summary>
public class CasterAdditionalAttackEffectModule : BaseEffectModule
{
    public required AttackData additionalAttack;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is { AttackSystem: var attacks } caster && context.FindTargets() is { } targets)
            attacks.GenerateAttack(additionalAttack, caster, targetingResult: targets);
    }
}
