using System.Numerics;
using Engine;

/// <summary>An area that hits everybody of another side whom it touches, each of them once in its short life.</summary>
public sealed class AttackCollider : Component
{
    public const string Layer = "Attack";
    const float InstantSeconds = 0.1f;

    /// <summary>How the camera shakes when a hero hits an enemy: how long, and how far in cells.</summary>
    public float hitShakeSeconds,
        hitShakeCells;

    readonly List<Ref<IDamageable>> _hitTargets = [];
    AttackData? _attackData;
    BoxShape _box = null!; // Both are there from Created on.
    CircleShape _circle = null!;
    IReadOnlyList<AttackModifier>? _oneTimeModifiers;
    Vector3 _incomingDirection,
        _spawnPosition;
    int _hitWaveSerial = AttackInstance.NoHitWave;
    double _end;

    /// <summary>None while it waits.</summary>
    public IAttacker? Attacker { get; private set; }

    /// <summary>From now on it hits, also those who stand in it already.</summary>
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
        _attackData = attackData;
        _incomingDirection = incomingDirection;
        _spawnPosition = spawnPosition;
        _oneTimeModifiers = oneTimeModifiers;
        _hitWaveSerial = hitWaveSerial;
        _hitTargets.Clear();
        if (excludeFromHit is not null)
            _hitTargets.Add(new(excludeFromHit));
        bool isLasting = attackData.colliderData.colliderType == AttackColliderType.Sanctuary;
        _end = Clock.Time + (isLasting ? attackData.colliderData.colliderDuration : InstantSeconds);
        SetShape(attackData.colliderData.colliderShape, attackData);
    }

    public void SetShape(ColliderShapeType shape, AttackData attackData)
    {
        _box.IsOn = _circle.IsOn = false;
        _box.offset = _circle.offset = default;
        _box.size = attackData.colliderData.BoxSize;
        _circle.radius = attackData.colliderData.colliderRange / 2;
        _box.IsOn = shape is ColliderShapeType.Box or ColliderShapeType.Custom;
        _circle.IsOn = shape == ColliderShapeType.Circle;
    }

    /// <summary>Back to the pool, also before it was armed.</summary>
    public void Despawn() => Pool.Return(Object);

    protected override void Created()
    {
        // Two hundred of them must not look at each other in each step.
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
        if (Attacker is not { } attacker || _attackData is not { } attack)
            return;
        if (!attacker.Object.IsAlive)
        {
            Despawn();
            return;
        }
        if (
            other.Object.GetInParents<IDamageable>() is not { IsHittable: true } target
            || target.Faction == attacker.Faction
            || _hitTargets.Contains(new(target))
        )
            return;
        if (HasLeft(attacker, target, attack) || attack.FliesOver(other.Object))
            return;
        _hitTargets.Add(new(target));
        Vector2 point = Game.Contacts.ClosestPoint(other, Object.Position);
        attacker.OnTargetHit(
            target,
            attack,
            _incomingDirection,
            new(point, 0),
            _oneTimeModifiers,
            _spawnPosition,
            _hitWaveSerial
        );
        if (
            !attack.suppressCameraShakeOnHit
            && attacker.Object.Get<Player>() is not null
            && target is not GridFeature
            && target.Object.GetInParents<Enemy>(alsoInactive: true) is not null
        )
            GameManager.MainCameraFollow?.ShakeCamera(hitShakeSeconds, hitShakeCells);
    }

    /// <summary>
    /// Red cells tell the truth: a hero who has gone from one isn't hit there, however much of him still leans over it.
    /// </summary>
    bool HasLeft(IAttacker attacker, IDamageable target, AttackData attack) =>
        attacker.Object.Get<Enemy>() is not null
        && attack
            is { behaviorModule: null, colliderData: { colliderShape: ColliderShapeType.Box, colliderRange: <= 1 } }
        && target.Object.Get<Player>() is { ThisGrid: { } stands }
        && GridRepository.Instance.CellAt(_spawnPosition) is { } struck
        && struck != stands;

    void Disarm()
    {
        Attacker = null;
        _attackData = null;
        _oneTimeModifiers = null;
        _hitWaveSerial = AttackInstance.NoHitWave;
        _hitTargets.Clear();
        _box.IsOn = _circle.IsOn = false;
    }
}
