using System.Numerics;
using Engine;

/// <summary>
/// Comes from afar, flies through its caster, and back to where it started. Nothing on its way stops it.
/// </summary>
public sealed class ReverseBoomerangBehaviorModule : BaseBehaviorModule
{
    const float BehindPlayerTiles = 1,
        Near = 0.01f;

    /// <summary>In cells per second, for attacks without a speed of their own.</summary>
    public float speed = 5;

    /// <summary>How near a goal counts as reached, in cells.</summary>
    public float arriveDistance = 0.5f;
    public bool spinVisual = true;
    public float spinDegreesPerSecond = 720;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        AimBehind(module, context.OwnerSystem.Object);
        Aim(module, module.targetPosition);
    }

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.Thrower is not { } thrower)
        {
            module.DespawnWithoutEndEffects();
            return;
        }
        if (!module.isBoomerangReturning)
            AimBehind(module, thrower);
        Vector3 goal = module.isBoomerangReturning ? module.startPosition : module.targetPosition;
        bool hasArrived = Vector3.Distance(module.Position, goal) <= arriveDistance;
        if (hasArrived && module.isBoomerangReturning)
        {
            module.GenerateOnEndEffect();
            return;
        }
        // Those hit on the way here aren't hit again on the way back.
        module.isBoomerangReturning |= hasArrived;
        Aim(module, hasArrived ? module.startPosition : goal);
        GoStraight(module, module.speed > 0 ? module.speed : speed);
        if (spinVisual)
            Spin(module, spinDegreesPerSecond);
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is not null)
            module.RequestColliderGeneration(PlaceOf(other.Object));
    }

    /// <summary>
    /// Aims one cell behind the thrower, who may have moved. Once it has passed him, it doesn't turn round to him.
    /// </summary>
    static void AimBehind(ModuleExecutor module, SceneObject thrower)
    {
        Vector3 place = PlaceOf(thrower),
            way = place - module.Position;
        if (way.Length() <= Near || Vector3.Dot(module.direction, way) < 0)
            way = module.direction;
        module.targetPosition = place + Vector3.Normalize(way) * BehindPlayerTiles;
    }

    static void Aim(ModuleExecutor module, Vector3 goal)
    {
        if (Vector3.Distance(goal, module.Position) > Near)
            module.direction = Vector3.Normalize(goal - module.Position);
    }
}
