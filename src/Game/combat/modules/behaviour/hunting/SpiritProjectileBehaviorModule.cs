using System.Numerics;
using Engine;

/// <summary>Flies to one enemy, through all others, and hits only him. It disappears if he falls.</summary>
public sealed class SpiritProjectileBehaviorModule : BaseBehaviorModule
{
    const float LeastSpeed = 0.1f,
        TooNear = 0.01f;

    /// <summary>How near it must come to hit him, in cells.</summary>
    public float hitDistance = 0.22f;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.firstChainTarget = context.TargetTransform?.GetInParents<Character>()?.Object;
        if (Meant(module) is { } meant)
            module.targetPosition = AimAt(meant);
        Vector3 way = module.targetPosition - module.startPosition;
        module.direction = way.Length() > TooNear ? Vector3.Normalize(way) : Vector3.UnitX;
        Face(module, module.direction);
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (Meant(module) is not { } meant || module.lifetime + Clock.Slack >= module.duration)
        {
            module.DespawnWithoutEndEffects();
            return;
        }
        module.targetPosition = AimAt(meant);
        Vector3 way = module.targetPosition - module.Position;
        if (way.Length() <= hitDistance)
        {
            Hit(module, meant);
            return;
        }
        module.direction = Unit(way);
        GoStraight(module, MathF.Max(module.speed, LeastSpeed));
        Face(module, module.direction);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (other.Object.GetInParents<Character>() is not { } touched || touched.Object != module.firstChainTarget.Now)
            return;
        if (Meant(module) is { } meant)
            Hit(module, meant);
        else
            module.DespawnWithoutEndEffects();
    }

    /// <summary>
    /// The end effects run before the hit. They despawn this executor, and the pool may give it to another attack at
    /// once, so the hit only uses what was noted before.
    /// </summary>
    static void Hit(ModuleExecutor module, Character meant)
    {
        AttackExecutionContext context = module.Context;
        Vector3 start = module.startPosition,
            place = AimAt(meant),
            way = place - start;
        if (way.Length() <= TooNear)
            way = module.direction;
        AttackSystem? system = module.OwnerSystem;
        module.Position = place;
        module.GenerateOnEndEffect();
        system?.OnTargetHit(
            meant.HealthSystem,
            context.AttackData,
            way,
            place,
            context.OneTimeModifiers,
            start,
            context.HitWaveSerial
        );
    }

    static Character? Meant(ModuleExecutor module) =>
        module.firstChainTarget.Now?.Get<Character>()
            is { IsActive: true, IsDie: false, HealthSystem: { IsHittable: true, Faction: Faction.Enemy } } meant
            ? meant
            : null;

    static Vector3 AimAt(Character meant) => PlaceOf(meant.ChildTransform);
}
