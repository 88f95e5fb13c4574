/// <summary>Does nothing and ends at once.</summary>
public sealed class ChaseTickDamageBehaviorModule : BaseBehaviorModule
{
    public override void Execute(ModuleExecutor module) => module.DespawnWithoutEndEffects();
}
