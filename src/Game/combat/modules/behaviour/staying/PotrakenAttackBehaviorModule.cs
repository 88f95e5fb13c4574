/// <summary>Makes the Potraken cast a pattern at the attack's target. Nothing flies there.</summary>
public sealed class PotrakenAttackBehaviorModule : BaseBehaviorModule
{
    public EnemyPotraken.Pattern mode;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context) =>
        (module.OwnerCharacter as EnemyPotraken)?.Cast(mode, module.targetPosition);

    public override void Execute(ModuleExecutor module) => module.DespawnWithoutEndEffects();
}
