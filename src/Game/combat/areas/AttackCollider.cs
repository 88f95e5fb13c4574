using System.Numerics;
using Engine;

/// <summary>A short-lived area that hits every opponent it touches once.</summary>
public sealed class AttackCollider : Component
{
    public const string Layer = "Attack";

    /// <summary>How long a blow hits whoever it touches.</summary>
    public const float BlowSeconds = 0.1f;

    /// <summary>How the camera shakes when a hero hits an enemy: how long, and how far in cells.</summary>
    public float hitShakeSeconds,
        hitShakeCells;

    readonly List<Ref<IDamageable>> _hitTargets = [];
    BoxShape _box = null!; // Created makes both shapes.
    CircleShape _circle = null!;

    /// <summary>What it hits with. Only filled while there is an <see cref="Attacker"/>.</summary>
    HitArea _area;
    double _end;

    /// <summary>Null until the area is armed.</summary>
    public IAttacker? Attacker { get; private set; }

    /// <summary>Null in the same way.</summary>
    public AttackData? Attack => Attacker is null ? null : _area.Data;

    /// <summary>Arms the area. From now on it hits, including those who already stand in it.</summary>
    public void Initialize(
        IAttacker attacker,
        AttackData attackData,
        Vector3 incomingDirection,
        Vector3 spawnPosition,
        IReadOnlyList<AttackModifier>? oneTimeModifiers,
        int hitWaveSerial,
        IDamageable? excludeFromHit
    )
    {
        Attacker = attacker;
        _area = new(attackData, spawnPosition, incomingDirection, hitWaveSerial)
        {
            OneTimeModifiers = oneTimeModifiers,
        };
        _hitTargets.Clear();
        if (excludeFromHit is not null)
            _hitTargets.Add(new(excludeFromHit));
        bool isLasting = attackData.colliderData.colliderType == AttackColliderType.Sanctuary;
        _end = Clock.Time + (isLasting ? attackData.colliderData.colliderDuration : BlowSeconds);
        SetShape(attackData.colliderData.colliderShape, attackData);
    }

    public void SetShape(ColliderShapeType shape, AttackData attackData)
    {
        _box.size = attackData.colliderData.BoxSize;
        _circle.radius = attackData.colliderData.colliderRange / 2;
        _box.IsOn = shape is ColliderShapeType.Box or ColliderShapeType.Custom;
        _circle.IsOn = shape == ColliderShapeType.Circle;
    }

    /// <summary>Returns the area to the pool, even if it was never armed.</summary>
    public void Despawn() => Pool.Return(Object);

    protected override void Created()
    {
        // There may be two hundred areas, too many to check against each other in each step.
        Game.Contacts.KeepApart(Layer, Layer);
        _box = Object.Add(new BoxShape { layer = Layer, IsOn = false });
        _circle = Object.Add(new CircleShape { layer = Layer, IsOn = false });
        _box.ContactBegan += Hit;
        _circle.ContactBegan += Hit;
    }

    protected override void Update()
    {
        if (Attacker is not null && Clock.IsOver(_end))
            Despawn();
    }

    protected override void Disabled() => Disarm();

    void Hit(Shape other)
    {
        if (Attacker is not { } attacker)
            return;
        if (!attacker.Object.IsAlive)
        {
            Despawn();
            return;
        }
        AttackData attack = _area.Data;
        IDamageable? body = other.Object.GetInParents<IDamageable>();
        // Only for blows of the hero's own: his blessings strike all the time.
        if (attack.isNormalAttack || attack.isSkillAttack)
            KnockOn(body, attacker);
        if (
            body is not { IsHittable: true } target
            || target.Faction == attacker.Faction
            || _hitTargets.Contains(new(target))
        )
            return;
        if (HasLeft(target, attack) || attack.FliesOver(other.Object))
            return;
        _hitTargets.Add(new(target));
        Vector2 point = Game.Contacts.ClosestPoint(other, Object.Position);
        attacker.OnTargetHit(
            target,
            attack,
            _area.Direction,
            new(point, 0),
            _area.OneTimeModifiers,
            _area.Place,
            _area.HitWaveSerial
        );
        if (
            !attack.suppressCameraShakeOnHit
            && attacker.Object.Get<Player>() is not null
            && target is not GridFeature
            && target.Object.GetInParents<Enemy>(alsoInactive: true) is not null
        )
            GameManager.MainCameraFollow?.ShakeCamera(hitShakeSeconds, hitShakeCells);
    }

    /// <summary>Whoever strikes a barrel must see that it stays.</summary>
    static void KnockOn(IDamageable? body, IAttacker attacker)
    {
        if (body is GridFeature { IsHittable: false } thing && attacker.Object.Get<Player>() is not null)
            Sturdy.Of(thing)?.Knock(thing.Object.Position);
    }

    /// <summary>
    /// Red cells must be reliable: a hero who has left one isn't hit there, even if his body still overlaps it. Neither
    /// is one whose player has pressed to leave it in time. So the area has to cover the middle of the cell on which he
    /// counts as standing, whatever shape it has and whoever opens it.
    /// </summary>
    bool HasLeft(IDamageable target, AttackData attack)
    {
        // More than the rounding in rooms that lie far out.
        const float Beside = 0.01f;
        // A shot hits him between two cells, too, and has asked StraightWay before.
        if (
            attack.behaviorModule is ProjectileBehaviorModule
            || target.Object.Get<Player>() is not { StruckGrid: { } stands }
        )
            return false;
        Vector2 middle = new(stands.x, stands.y);
        return Vector2.Distance(Game.Contacts.ClosestPoint(_box.IsOn ? _box : _circle, middle), middle) > Beside;
    }

    void Disarm()
    {
        Attacker = null;
        _area = default;
        _hitTargets.Clear();
        _box.IsOn = _circle.IsOn = false;
    }
}
