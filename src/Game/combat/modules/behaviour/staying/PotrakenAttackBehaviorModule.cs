using System.Numerics;

/// <summary>Lets the Potraken strike where its attack aims. Nothing flies there.</summary>
public sealed class PotrakenAttackBehaviorModule : BaseBehaviorModule
{
    public EnemyPotraken.Pattern mode;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        if (module.OwnerCharacter is EnemyPotraken boss)
            boss.Cast(mode, context.TargetPosition ?? new Vector3(boss.Object.Position, 0));
    }

    public override void Execute(ModuleExecutor module) => module.DespawnWithoutEndEffects();
}
