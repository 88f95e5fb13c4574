/// <summary>
/// Makes the caster use another attack that starts at the target, such as an explosion around it. Lasting areas are
/// made this way: an attack that its caster has registered would hit each target only once.
/// </summary>
public sealed class TargetAdditionalAttackEffectModule : BaseEffectModule
{
    public required AttackData additionalAttack;

    public override void Execute(EffectContext context)
    {
        if (context.Caster?.AttackSystem is { } attacks && context.FindTargets() is { } targets)
            attacks.GenerateAttack(
                additionalAttack,
                context.TargetObject is { IsAlive: true } target ? target.Get<GridEntity>() : null,
                targetingResult: targets
            );
    }
}
