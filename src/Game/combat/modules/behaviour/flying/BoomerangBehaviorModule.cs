using System.Numerics;
using Engine;

/// <summary>Flies out and back to the one who threw it, and hits both ways.</summary>
public sealed class BoomerangBehaviorModule : BaseBehaviorModule
{
    /// <summary>
    /// In this order: how many cells it flies out, after which part of its time it turns, and how near it counts as
    /// caught.
    /// </summary>
    const float Reach = 5,
        TimeOut = 0.5f,
        HandReach = 0.5f;

    public BoomerangReturnType boomerangReturnType;

    /// <summary>Seconds between a hit and the turn.</summary>
    public float returnDelayTime;

    /// <summary>In cells per second, for attacks without a speed of their own.</summary>
    public float speed = 5;
    public bool rotateToDirection = true;
    public float spinDegreesPerSecond = 720;

    /// <summary>Whether it flies on after a hit instead of turning back.</summary>
    public bool isPierce;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.direction = Unit(module.targetPosition - module.Position);
        if (IsZero(module.direction) && module.OwnerCharacter is Player hero)
            module.direction = DirUtil.DirectionToVector3(hero.Direction);
    }

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.Thrower is not { } thrower)
        {
            module.DespawnWithoutEndEffects();
            return;
        }
        Vector3 home = PlaceOf(thrower) - module.Position;
        if (module.isBoomerangReturning && home.Length() < HandReach)
        {
            module.GenerateOnEndEffect();
            return;
        }
        // In the step in which it turns, it still flies on as before.
        Vector3 way = module.isBoomerangReturning ? Unit(home) : module.direction;
        if (module.boomerangReturnPending)
            module.boomerangReturnDelayTimer -= module.Clock.Delta;
        if (IsTimeToTurn(module))
            BeginReturn(module);

        module.Position += way * ((module.speed > 0 ? module.speed : speed) * module.Clock.Delta);
        if (rotateToDirection)
            Spin(module, spinDegreesPerSecond);
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is not { } target)
            return;
        module.RequestColliderGeneration(PlaceOf(other.Object));
        // Turns at once at a wall, since with the delay it would fly on into it.
        if (target is IStopsProjectiles)
        {
            BeginReturn(module);
            return;
        }
        if (
            boomerangReturnType == BoomerangReturnType.Hit
            || ProjectilePierceRules.ShouldStopAfterHit(isPierce, module.forcePierce, target)
        )
            ReturnSoon(module);
    }

    bool IsTimeToTurn(ModuleExecutor module) =>
        module.boomerangReturnPending
            ? module.boomerangReturnDelayTimer <= Clock.Slack
            : Vector3.Distance(module.Position, module.startPosition) >= Reach
                || boomerangReturnType == BoomerangReturnType.Time && module.lifetime >= module.duration * TimeOut;

    void ReturnSoon(ModuleExecutor module)
    {
        if (module.isBoomerangReturning || module.boomerangReturnPending)
            return;
        if (returnDelayTime <= 0)
            BeginReturn(module);
        else
        {
            module.boomerangReturnPending = true;
            module.boomerangReturnDelayTimer = returnDelayTime;
        }
    }

    static void BeginReturn(ModuleExecutor module)
    {
        if (module.isBoomerangReturning)
            return;
        module.boomerangReturnPending = false;
        module.isBoomerangReturning = true;
        module.ResetProjectileHitMemory();
    }
}

public enum BoomerangReturnType
{
    Hit = 0,

    /// <summary>Also turns after half of its time.</summary>
    Time = 1,
}
