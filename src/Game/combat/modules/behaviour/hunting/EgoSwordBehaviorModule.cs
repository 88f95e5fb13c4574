using System.Numerics;
using Engine;

/// <summary>
/// A sword that flies by itself. It passes its enemy in a curve (Curve), turns behind him and hits from there. It tells
/// the <see cref="IEgoSwordOwner"/> who sent it out where it lands.
/// </summary>
public sealed partial class EgoSwordBehaviorModule : BaseBehaviorModule
{
    const float ArriveDistance = 0.35f,
        Anywhere = 100;

    /// <summary>In degrees.</summary>
    public float visualZRotationOffset = -DrawnAngle;

    /// <summary>Seconds that it waits in the air before it flies.</summary>
    public float launchDelay;

    /// <summary>Flies on after hitting somebody on its way.</summary>
    public bool isPierce;

    /// <summary>It passes through everybody until this part of its way is done.</summary>
    public float hitEnableProgress = 0.45f;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.speed = context.AttackData.behaviorSpeed;
        Flight flight = module.Keep<Flight>();
        Bend(flight);
        module.onBeforeDespawnWithoutEndEffects = static landed => Tell(landed, landed.Position, null);
        if (CombatTargets.IsFoe(context.TargetTransform))
            Follow(module, context.TargetTransform);
        else
            Follow(module, FindNearestEnemy(module, Anywhere));
        Turn(module, flight);
    }

    public override void Execute(ModuleExecutor module)
    {
        Flight flight = module.Keep<Flight>();
        module.lifetime += module.Clock.Delta;
        SceneObject? target = Quarry(module);
        if (module.duration > 0 && module.lifetime + Clock.Slack >= module.duration)
        {
            if (target is not null)
                Hit(module, target);
            module.GenerateOnEndEffect();
            return;
        }
        target ??= FindNearestEnemy(module, Anywhere);
        Follow(module, target);
        if (module.lifetime + Clock.Slack < launchDelay)
        {
            Turn(module, flight);
            return;
        }
        if (target is null)
        {
            module.GenerateOnEndEffect();
            return;
        }
        if (flight.Part < 1 && Vector3.Distance(module.Position, module.targetPosition) > ArriveDistance)
        {
            Fly(module, flight);
            return;
        }
        module.Position = module.targetPosition;
        Hit(module, target);
        module.DespawnWithoutEndEffects();
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (
            module.Keep<Flight>().Part < hitEnableProgress
            || Struck(module, other) is not { } target
            || IsPassed(target)
        )
            return;
        if (target.Faction == Faction.Enemy)
            Tell(module, PlaceOf(other.Object), target.Object.GetInParents<Enemy>());
        HitOnWay(module, other, target, isPierce);
    }

    /// <summary>It flies through walls and things.</summary>
    static bool IsPassed(IDamageable target) =>
        target is IStopsProjectiles || target is GridFeature { Faction: not Faction.Enemy };

    static void Follow(ModuleExecutor module, SceneObject? target)
    {
        module.targetTransform = target;
        if (target is not null)
            module.targetPosition = PlaceOf(target);
    }

    static void Hit(ModuleExecutor module, SceneObject target)
    {
        Tell(module, PlaceOf(target), target.GetInParents<Enemy>());
        module.RequestColliderGeneration(PlaceOf(target));
    }

    static void Tell(ModuleExecutor module, Vector3 place, Enemy? hit) =>
        (module.behaviorOwner as IEgoSwordOwner)?.NotifyProjectileEnemyHit(module, place, hit);
}
