using Engine;

/// <summary>
/// The simplest flight of a shadow finisher: it spins straight ahead. <see cref="ShinobiShadowFinisherFlightLogic"/>
/// has the others.
/// </summary>
public sealed class ShinobiShadowFinisherBoomerangBehaviorModule : BaseBehaviorModule
{
    public const float UsualSpin = 720;

    /// <summary>In degrees per second, on every kind of flight.</summary>
    public float autoRotateSpeed = UsualSpin;

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.Thrower is null)
        {
            module.DespawnWithoutEndEffects();
            return;
        }
        if (module.speed > 0)
        {
            GoStraight(module, module.speed);
            Spin(module, autoRotateSpeed);
        }
        module.TryNotifyShadowFinisherArrival(force: false);
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is { } target)
            HitOnWay(module, other, target, isPierce: true);
    }
}
