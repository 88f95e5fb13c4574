using Engine;

/// <summary>Stays where it is and hits again and again.</summary>
public sealed class StaticBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds between two hits; 0 for none.</summary>
    public float tickInterval = 1;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context) =>
        module.tickIntervalOverride = BlessingTimeHelper.GetScaledDuration(tickInterval);

    public override void Execute(ModuleExecutor module)
    {
        float interval = module.tickIntervalOverride > 0 ? module.tickIntervalOverride : tickInterval;
        module.tickTimer += module.Clock.Delta;
        if (interval > 0 && module.tickTimer + Clock.Slack >= interval)
        {
            module.tickTimer -= interval;
            module.RequestColliderGeneration(module.Position);
        }
        Age(module);
    }
}
