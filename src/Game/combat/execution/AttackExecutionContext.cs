using System.Numerics;
using Engine;

/// <summary>What an executor needs to know about the attack that it carries.</summary>
public readonly record struct AttackExecutionContext(
    AttackSystem OwnerSystem,
    AttackData AttackData,
    AttackInstance AttackInstance,
    GridEntity? OriginalGridEntity,
    Vector3 SpawnPosition,
    SceneObject? TargetTransform = null,
    Vector3? TargetPosition = null,
    IReadOnlyList<AttackModifier>? OneTimeModifiers = null
)
{
    readonly Ref<SceneObject> _target = TargetTransform;
    readonly Ref<GridEntity> _source = OriginalGridEntity;
    readonly Ref<AttackSystem> _owner = OwnerSystem;

    /// <summary>A copy of a projectile, which is never copied itself.</summary>
    public bool IsDuplicateProjectile { get; init; }

    /// <summary>Projectiles that set out together share a serial, and hit each target only once between them.</summary>
    public int HitWaveSerial { get; init; } = AttackInstance.NoHitWave;

    /// <summary>
    /// How a shadow finisher flies, unless its owner is an <see cref="IShadowFinisher"/>, who decides that himself.
    /// </summary>
    public bool ForceShadowFinisherBoomerang { get; init; }
    public bool ForceShadowFinisherFlyToMark { get; init; }
    public Action? OnShadowFinisherArrival { get; init; }

    /// <summary>Null once the target is gone, even if the pool has given its body to somebody else.</summary>
    public SceneObject? TargetTransform => _target.Now;

    /// <summary>Null in the same way. Otherwise the attack would spare whoever gets that body next.</summary>
    public GridEntity? OriginalGridEntity => _source.Now;

    /// <summary>
    /// The thrower to whom a weapon returns, or null if he is gone. Other projectiles fly on without him.
    /// </summary>
    public SceneObject? Thrower => _owner.Now is { IsActive: true } owner ? owner.Object : null;
}
