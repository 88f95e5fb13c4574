/// <summary>Does nothing, and is gone at once.</summary>
public sealed class ChaseTickDamageBehaviorModule : BaseBehaviorModule
{
    public override void Execute(ModuleExecutor module) => module.DespawnWithoutEndEffects();
}
