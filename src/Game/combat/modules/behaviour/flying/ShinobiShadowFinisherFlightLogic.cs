/*
 * Keeps no state of its own: phase, timers and hit memory all live on the ModuleExecutor. Each
 * Execute call moves the projectile one step, and a return in progress takes precedence over the
 * flight to a mark. The way out ends at the mark, when its time is up, or at a body that can't be
 * pierced, which OnTriggerRequest detects. BeginReturn then switches the phase, and GoBack runs
 * until the thrower is reached or time runs out.
 */
using System.Numerics;
using Engine;

/// <summary>
/// How a shadow finisher flies: to its mark or straight ahead, and possibly back. Any projectile can be told to fly
/// like this, instead of being steered by its own module.
/// </summary>
public static class ShinobiShadowFinisherFlightLogic
{
    /// <summary>
    /// Distances are in cells. The way back may last twice the duration: with a duration of 1.5 it
    /// ends after 3 seconds at the latest.
    /// </summary>
    const float ReturnArrivalDistance = 0.5f,
        TargetArrivalDistance = 0.15f,
        ReturnDurationMultiplier = 2;

    public static void Execute(ModuleExecutor module)
    {
        if (module.Context.Thrower is not { } thrower)
            module.DespawnWithoutEndEffects();
        else if (module.speed <= 0)
            module.GenerateOnEndEffect();
        else if (module.isBoomerangReturning)
            GoBack(module, new(thrower.Position, 0));
        else if (module.shadowFinisherFlyToMarkEnabled)
            GoToMark(module);
        else
        {
            Go(module);
            module.TryNotifyShadowFinisherArrival(force: false);
            // Only a straight flight counts this time; a flight to a mark ends by distance or by a
            // hit.
            module.shadowFinisherOutboundTime += module.Clock.Delta;
            if (module.shadowFinisherOutboundTime + Clock.Slack >= module.duration)
                BeginReturn(module);
        }
    }

    public static void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (
            other.Object.GetInParents<IDamageable>() is not { Object: var body } target
            || body == module.OwnerCharacter?.Object
            || body == module.Context.OriginalGridEntity?.Object
        )
            return;
        // A body with several shapes is still hit only once on each way.
        if (module.alreadyHitTargets.Contains(body))
            return;
        module.alreadyHitTargets.Add(body);
        module.RequestColliderGeneration(new(other.Object.Position, 0));
        // On the way back nothing stops it, so even a body that can't be pierced is only hit.
        if (!module.isBoomerangReturning && !ProjectilePierceRules.CanPierceThrough(target))
            Stop(module);
    }

    static void GoToMark(ModuleExecutor module)
    {
        Vector3 way = module.targetPosition - module.Position;
        if (way.Length() > TargetArrivalDistance)
        {
            module.direction = Vector3.Normalize(way);
            Go(module);
            return;
        }
        // Closes the last gap of up to 0.15, so that arrival and hit happen exactly at the mark.
        module.Position = module.targetPosition;
        module.TryNotifyShadowFinisherArrival(force: true);
        if (!module.shadowFinisherBoomerangEnabled)
        {
            module.GenerateOnEndEffect();
            return;
        }
        // The hit at the mark already counts as one of the way back.
        BeginReturn(module);
        module.RequestColliderGeneration(module.targetPosition);
    }

    /// <summary>
    /// Execute passes the thrower's current position on every step, so the way back follows a
    /// thrower who moves.
    /// </summary>
    static void GoBack(ModuleExecutor module, Vector3 home)
    {
        Vector3 way = home - module.Position;
        if (way.Length() <= ReturnArrivalDistance)
        {
            module.GenerateOnEndEffect();
            return;
        }
        module.direction = Vector3.Normalize(way);
        Go(module);
        module.shadowFinisherReturnTime += module.Clock.Delta;
        if (module.shadowFinisherReturnTime + Clock.Slack >= module.duration * ReturnDurationMultiplier)
            module.GenerateOnEndEffect();
    }

    static void Go(ModuleExecutor module)
    {
        module.Position += module.direction * (module.speed * module.Clock.Delta);
        // Spin turns only the visual, not the flight direction. At 720 degrees per second, a step
        // of 0.02 seconds turns it by 14.4 degrees.
        float spin = module.Context.AttackData.behaviorModule
            is ShinobiShadowFinisherBoomerangBehaviorModule { autoRotateSpeed: var own }
            ? own
            : ShinobiShadowFinisherBoomerangBehaviorModule.UsualSpin;
        module.visual.LocalAngle += spin * module.Clock.Delta;
    }

    static void Stop(ModuleExecutor module)
    {
        // Only a flight to a mark without a boomerang ends here; a straight flight turns back even
        // if shadowFinisherBoomerangEnabled is false.
        if (module is { shadowFinisherFlyToMarkEnabled: true, shadowFinisherBoomerangEnabled: false })
            module.GenerateOnEndEffect();
        else
            BeginReturn(module);
    }

    static void BeginReturn(ModuleExecutor module)
    {
        module.TryNotifyShadowFinisherArrival(force: true);
        module.isBoomerangReturning = true;
        // Without this, bodies hit on the way out would be skipped on the way back.
        module.ResetProjectileHitMemory();
    }
}
