using System.Numerics;
using Engine;

/// <summary>
/// A shot of a trap. It flies straight on and hurts the first target that it touches. When the fight ends, it
/// disappears.
/// </summary>
public abstract class TrapProjectile : Trap
{
    const float TooShort = 0.00001f;

    /// <summary>The part that is turned towards the direction of flight. Its picture points to the left.</summary>
    public required SceneObject spriteTransform;

    /// <summary>In cells per second.</summary>
    public float moveSpeed;

    /// <summary>How many seconds it flies at most.</summary>
    public float lifetime = 10;

    Vector2 _moveDir;
    double _end;
    DangerPath? _path;

    public void Initialize(Vector3 direction, RoomController? ownerRoomController) =>
        Initialize(direction, ownerRoomController, null);

    /// <param name="path">What it reddens ahead of itself.</param>
    internal void Initialize(Vector3 direction, RoomController? ownerRoomController, DangerPath? path)
    {
        OwnRoom = ownerRoomController;
        _path = path;
        var way = new Vector2(direction.X, direction.Y);
        _moveDir = way.Length() > TooShort ? Vector2.Normalize(way) : default;
        spriteTransform.LocalAngle = _moveDir == default ? 0 : Angles.Of(-_moveDir);
        Arm();
        _end = Clock.Time + lifetime;
    }

    protected override void Created()
    {
        base.Created();
        Object.Need<Shape>().ContactBegan += Touch;
    }

    protected override void Enabled()
    {
        base.Enabled();
        _moveDir = default;
    }

    protected override void Update()
    {
        if (!IsInCombat)
        {
            Despawn();
            return;
        }
        if (_moveDir == default)
            return;
        Object.Position += _moveDir * moveSpeed * Clock.Delta;
        _path?.Redden(Object.Position);
        if (Clock.IsOver(_end))
            Despawn();
    }

    protected override void OnTrapTriggeredEnter(Character character) { }

    void Touch(Shape other)
    {
        if (!IsInCombat)
            Despawn();
        // It flies through everything that can't be hit, such as sensors, and through the traps that shoot fireballs:
        // those begin inside them.
        else if (
            other.Object.GetInParents<IDamageable>() is { } target and not TrapFireball
            && !StraightWay.Spares(target, Object.Position, _moveDir)
        )
        {
            Vector3 point = new(Game.Contacts.ClosestPoint(other, Object.Position), 0);
            SpawnTrapProjectileHitEffect(other, target, point);
            target.TakeDamage(TrapHit.On(target) with { Attacker = Object, HitPoint = point });
            Despawn();
        }
    }

    void Despawn()
    {
        _path?.Clear();
        _path = null;
        Pool.Return(Object);
    }
}
