using System.Numerics;
using Engine;

/// <summary>
/// Steers the executor that carries an attack: moves it, asks it for hits and ends it. All attacks that name the module
/// share it, so the state of a flight is stored in its executor.
/// </summary>
public abstract class BaseBehaviorModule : ContentRecord
{
    /// <summary>Projectiles are drawn pointing left.</summary>
    protected const float DrawnAngle = 180;

    /// <summary>Whether it makes sense to send out an attack with this module from that place.</summary>
    public virtual bool CanBeginAt(Vector3 place) => true;

    public virtual void Initialize(ModuleExecutor module, AttackExecutionContext context) { }

    /// <summary>Called in every step while the game isn't paused.</summary>
    public abstract void Execute(ModuleExecutor module);

    /// <summary>Called when the executor begins to touch something.</summary>
    public virtual void OnTriggerRequest(ModuleExecutor module, Shape other) { }

    /// <summary>
    /// Called at the end of every flight, whatever ended it. The module undoes here what it has changed elsewhere.
    /// </summary>
    public virtual void CleanUp(ModuleExecutor module) { }

    /// <summary>Degrees against the clock, from up.</summary>
    public static float ToAngle(Direction dir) =>
        dir switch
        {
            Direction.Down => 180,
            Direction.Left => 90,
            Direction.Right => 270,
            Direction.UpLeft => 45,
            Direction.UpRight => 315,
            Direction.DownLeft => 135,
            Direction.DownRight => 225,
            _ => 0,
        };

    /// <summary>Adds this step to the flight's time, and ends the flight when that is over.</summary>
    protected static void Age(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.duration <= module.lifetime + Clock.Slack)
            module.GenerateOnEndEffect();
    }

    /// <summary>Adds this step to the tick timer. True when a tick is due.</summary>
    /// <param name="interval">In seconds; 0 for no ticks.</param>
    protected static bool TryTick(ModuleExecutor module, float interval)
    {
        module.tickTimer += module.Clock.Delta;
        if (interval <= 0 || module.tickTimer + Clock.Slack < interval)
            return false;
        module.tickTimer -= interval;
        return true;
    }

    /// <summary>How many enemies the attack is meant for, at least one.</summary>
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

    /// <summary>Moves towards a place, by at most the given distance. True once it is there.</summary>
    protected static bool Approach(ModuleExecutor module, Vector3 goal, float step)
    {
        Vector3 way = goal - module.Position;
        float distance = way.Length();
        module.MoveTo(distance <= step ? goal : module.Position + way * (step / distance));
        return distance <= step;
    }

    protected static Grid? CellUnder(ModuleExecutor module) => GridRepository.Instance.GetGridAt(module.Position);

    /// <summary>
    /// Returns the cell that it has just entered and remembers it; null while it stays on the same one.
    /// </summary>
    protected static Grid? EnterNextCell(ModuleExecutor module)
    {
        if (CellUnder(module) is not { } cell || cell == module.gridHomingCurrentGrid)
            return null;
        module.gridHomingCurrentGrid = cell;
        return cell;
    }

    protected static Vector3 PlaceOf(SceneObject thing) => new(thing.Position, 0);

    /// <summary>Whether a vector is too short to have a direction.</summary>
    protected static bool IsZero(Vector3 way) => way.LengthSquared() < 1e-10f;

    protected static Vector3 Unit(Vector3 way) => IsZero(way) ? default : Vector3.Normalize(way);

    /// <summary>Its target, or null when that can't be fought any more, such as when it was charmed.</summary>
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

    /// <summary>What it has touched, if that can be hit; null for the thrower himself.</summary>
    protected static IDamageable? Struck(ModuleExecutor module, Shape other) =>
        IsOwn(module, other) ? null : other.Object.GetInParents<IDamageable>();

    /// <summary>Hits what it has touched. Unless it may pierce that, the flight ends.</summary>
    protected static void HitOnWay(ModuleExecutor module, Shape other, IDamageable target, bool isPierce)
    {
        module.RequestColliderGeneration(PlaceOf(other.Object));
        if (ProjectilePierceRules.ShouldStopAfterHit(isPierce, module.forcePierce, target))
            module.DespawnWithoutEndEffects();
    }

    /// <summary>Whether the shape belongs to the thrower, or to the character from whom the attack came.</summary>
    protected static bool IsOwn(ModuleExecutor module, Shape other) =>
        IsColliderFromIgnoredEntity(other, module.OwnerCharacter)
        || IsColliderFromIgnoredEntity(other, module.Context.OriginalGridEntity);

    protected static bool IsColliderFromIgnoredEntity(Shape other, GridEntity? entity) =>
        entity is not null && other.Object.GetInParents<GridEntity>() == entity;
}
