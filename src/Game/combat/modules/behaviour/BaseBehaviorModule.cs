using System.Numerics;
using Engine;

/// <summary>
/// Moves what carries an attack, asks it for hits and ends it. Shared by all that name it: what belongs to one flight
/// is kept by its executor.
/// </summary>
public abstract class BaseBehaviorModule : ContentRecord
{
    /// <summary>Pictures of what flies are drawn pointing left.</summary>
    protected const float DrawnAngle = 180;

    /// <summary>Asked before another attack lets go of one with this module there.</summary>
    public virtual bool CanBeginAt(Vector3 place) => true;

    public virtual void Initialize(ModuleExecutor module, AttackExecutionContext context) { }

    /// <summary>In every step in which the game isn't paused.</summary>
    public abstract void Execute(ModuleExecutor module);

    /// <summary>The executor begins to touch something.</summary>
    public virtual void OnTriggerRequest(ModuleExecutor module, Shape other) { }

    /// <summary>The flight is over, however that came about: what the module has lent comes back now.</summary>
    public virtual void CleanUp(ModuleExecutor module) { }

    /// <summary>Counts the time of the flight and ends it when that is over.</summary>
    protected static void Age(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.duration <= module.lifetime + Clock.Slack)
            module.GenerateOnEndEffect();
    }

    /// <summary>Counts towards the next tick. True when it has come.</summary>
    /// <param name="interval">In seconds; 0 for no ticks.</param>
    protected static bool TryTick(ModuleExecutor module, float interval)
    {
        module.tickTimer += module.Clock.Delta;
        if (interval <= 0 || module.tickTimer + Clock.Slack < interval)
            return false;
        module.tickTimer -= interval;
        return true;
    }

    /// <summary>How many enemies it is meant for, and at least one.</summary>
    protected static int TargetsOf(AttackData attack, int usual = 1) =>
        attack.targetingModule is CasterNearestEnemiesTargetingModule { maxTargets: var most }
            ? Math.Max(most, 1)
            : usual;

    protected static void GoStraight(ModuleExecutor module, float speed) =>
        module.Position += module.direction * (speed * module.Clock.Delta);

    protected static void Face(ModuleExecutor module, Vector3 direction, float drawnAngle = DrawnAngle)
    {
        if (!IsZero(direction))
            module.visual.Angle = Angles.Of(direction) - drawnAngle;
    }

    protected static void Spin(ModuleExecutor module, float degreesPerSecond) =>
        module.visual.LocalAngle += degreesPerSecond * module.Clock.Delta;

    /// <summary>Moves towards a place, by so much at most. True once it is there.</summary>
    protected static bool Approach(ModuleExecutor module, Vector3 goal, float step)
    {
        Vector3 way = goal - module.Position;
        float distance = way.Length();
        module.MoveTo(distance <= step ? goal : module.Position + way * (step / distance));
        return distance <= step;
    }

    protected static Grid? CellUnder(ModuleExecutor module) => GridRepository.Instance.GetGridAt(module.Position);

    /// <summary>Notes the cell to which it has come. Null while it stays on the last one.</summary>
    protected static Grid? EnterNextCell(ModuleExecutor module)
    {
        if (CellUnder(module) is not { } cell || cell == module.gridHomingCurrentGrid)
            return null;
        module.gridHomingCurrentGrid = cell;
        return cell;
    }

    protected static Vector3 PlaceOf(SceneObject thing) => new(thing.Position, 0);

    protected static bool IsZero(Vector3 way) => way.LengthSquared() < 1e-10f;

    protected static Vector3 Unit(Vector3 way) => way.Length() > 1e-5f ? Vector3.Normalize(way) : default;

    /// <summary>Its target for as long as that can be fought. Nobody hunts the charmed.</summary>
    protected static SceneObject? Quarry(ModuleExecutor module) =>
        module.targetTransform.Now is { } known && CombatTargets.IsFoe(known) ? known : null;

    /// <param name="radius">In cells.</param>
    protected static SceneObject? FindNearestEnemy(ModuleExecutor module, float radius)
    {
        SceneObject? nearest = null;
        float least = float.MaxValue;
        Vector2 place = module.Object.Position;
        Contacts contacts = module.Game.Contacts;
        contacts.InCircle(place, MathF.Max(radius, 0), ~contacts.MaskOf(AttackCollider.Layer), module.Near);
        foreach (Shape shape in module.Near)
        {
            IDamageable? body = shape.Object.GetInParents<IDamageable>();
            if (!CombatTargets.IsFoe(body) || IsColliderFromIgnoredEntity(shape, module.Context.OriginalGridEntity))
                continue;
            float distance = Vector2.DistanceSquared(body.Object.Position, place);
            if (distance < least)
                (nearest, least) = (body.Object, distance);
        }
        module.Near.Clear();
        return nearest;
    }

    /// <summary>What can be hit on the way: null for the thrower himself.</summary>
    protected static IDamageable? Struck(ModuleExecutor module, Shape other) =>
        IsOwn(module, other) ? null : other.Object.GetInParents<IDamageable>();

    /// <summary>Hits what it has touched, and flies on only through what it may pierce.</summary>
    protected static void HitOnWay(ModuleExecutor module, Shape other, IDamageable target, bool isPierce)
    {
        module.RequestColliderGeneration(PlaceOf(other.Object));
        if (ProjectilePierceRules.ShouldStopAfterHit(isPierce, module.forcePierce, target))
            module.DespawnWithoutEndEffects();
    }

    /// <summary>Belongs to the one who threw it, or from whom it came.</summary>
    protected static bool IsOwn(ModuleExecutor module, Shape other) =>
        IsColliderFromIgnoredEntity(other, module.OwnerCharacter)
        || IsColliderFromIgnoredEntity(other, module.Context.OriginalGridEntity);

    protected static bool IsColliderFromIgnoredEntity(Shape other, GridEntity? entity) =>
        entity is not null && other.Object.GetInParents<GridEntity>() == entity;
}
