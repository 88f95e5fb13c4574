using Engine;

/// <summary>Stays where it is and hits at regular intervals.</summary>
public sealed class StaticBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds between two hits; 0 for none.</summary>
    public float tickInterval = 1;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context) =>
        module.tickIntervalOverride = BlessingTimeHelper.GetScaledDuration(tickInterval);

    public override void Execute(ModuleExecutor module)
    {
        if (TryTick(module, module.tickIntervalOverride))
            module.RequestColliderGeneration(module.Position);
        Age(module);
    }
}
