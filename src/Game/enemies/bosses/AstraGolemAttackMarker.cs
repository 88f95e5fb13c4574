using System.Numerics;
using Engine;

/// <summary>
/// A star that stands on its cell until a hero hits it. Then it flies off, and takes a part of the health of the first
/// enemy that it meets.
/// </summary>
public sealed class AstraGolemAttackMarker : GridFeature, IStopsProjectiles
{
    const float LongStep = 0.01f;

    /// <summary>The fraction of the enemy's maximum health that it takes.</summary>
    public required float healthPart;

    /// <summary>In cells per second.</summary>
    public float moveSpeed = 8;
    public float maxFlightSeconds = 5,
        flightHitRadius = 0.45f;
    public required Template hitEffectPrefab;

    /// <summary>Seen while it flies.</summary>
    public required SceneObject trail;

    readonly List<Shape> _near = [];
    Vector2 _moveDir;
    double _flightEnd;
    bool _isFlying;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    public override bool BreaksByDash => false;
    public override bool ReleaseToPoolOnRoomTeardown => true;

    public override bool Initialize(Grid? newGrid)
    {
        GridClear();
        if (!base.Initialize(newGrid))
            return false;
        Object.Position = new(Vector3Pos.X, Vector3Pos.Y);
        return true;
    }

    /// <summary>It can't be broken. A hero's normal attack sends it flying in the direction of the hit.</summary>
    public override DamageTaken TakeDamage(DamageInfo info)
    {
        if (
            !isHittable
            || info.AttackData is not { } attack
            || info.Attacker is not { IsAlive: true } attacker
            || attacker.GetInParents<Player>() is not { } hero
        )
            return default;
        if (attack != hero.normalAttack && !hero.IsNormalAttackData(attack))
            return default;
        _isFlying = true;
        isHittable = false;
        _moveDir = BlessingCardinalDirection.SnapToCardinal(info.IncomingDirection);
        _flightEnd = Clock.Time + maxFlightSeconds;
        GridClear();
        trail.IsOn = true;
        return default;
    }

    protected override void Enabled()
    {
        base.Enabled();
        _isFlying = false;
        trail.IsOn = false;
        EventManager.Instance.OnRoomExit += LeaveWith;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnRoomExit -= LeaveWith;
        GridClear();
        base.Disabled();
    }

    protected override void Update()
    {
        // Nobody is left into whose face it could be struck.
        if (CombatTargets.AreBeaten)
        {
            StopAt(Object.Position);
            return;
        }
        if (!_isFlying)
            return;
        Vector2 from = Object.Position,
            step = _moveDir * (moveSpeed * Clock.Delta),
            next = from + step;
        if (GameManager.Instance.CurrentState is not GameManager.GameState.InRun)
            Despawn();
        else if (GridRepository.Instance.CellAt(next) is not { IsWalkable: true })
            StopAt(next);
        // Also checks halfway: at more than 100 cells a second, a star would fly through a small enemy.
        else if (!TryHit(next) && !(step.Length() > LongStep && TryHit(from + step / 2)))
        {
            Object.Position = next;
            if (Clock.IsOver(_flightEnd))
                Despawn();
        }
    }

    /// <summary>Ends the flight at an enemy, who is hurt, or at a thing. False if nothing is in its way.</summary>
    bool TryHit(Vector2 place)
    {
        Shape? met = FindObstacle(place, out HealthSystem? struck);
        if (met is null)
            return false;
        Vector2 point = Game.Contacts.ClosestPoint(met, Object.Position);
        struck?.TakeDamage(
            new()
            {
                DamageAmount = struck.GetAmountFromMaxHpPercent(healthPart),
                Attacker = Object,
                Target = struck.Object.Get<Enemy>(),
                HitPoint = new(point, 0),
                IncomingDirection = new(_moveDir, 0),
            }
        );
        StopAt(point);
        return true;
    }

    /// <summary>What it would hit at that place. An enemy comes before any thing.</summary>
    /// <param name="enemy">Null if the obstacle is a thing.</param>
    Shape? FindObstacle(Vector2 place, out HealthSystem? enemy)
    {
        Contacts contacts = Game.Contacts;
        contacts.InCircle(place, flightHitRadius, ~contacts.MaskOf(AttackCollider.Layer), _near);
        Shape? met = null;
        enemy = null;
        foreach (Shape shape in _near)
            if (shape.Object.GetInParents<Enemy>() is { HealthSystem: { IsHittable: true } health })
            {
                enemy = health;
                met = shape;
                break;
            }
            else if (
                shape.Object.GetInParents<GridFeature>()
                is { FeatureBreakType: not BreakType.SoftBreakable }
                    and not AstraGolemAttackMarker
            )
                met ??= shape;
        _near.Clear();
        return met;
    }

    void StopAt(Vector2 place)
    {
        Pool.Get(hitEffectPrefab, place);
        Despawn();
    }

    void LeaveWith(Room room) => Despawn();

    void Despawn()
    {
        if (!IsActive)
            return;
        GameManager.Instance.CurrentRoom?.UnregisterGridFeature(this);
        Pool.Return(Object);
    }
}
