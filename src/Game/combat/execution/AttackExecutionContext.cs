using System.Numerics;
using Engine;

/// <summary>What an attack hands to the one that carries it.</summary>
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

    /// <summary>Projectiles that set out together strike each target as one hit.</summary>
    public int HitWaveSerial { get; init; } = AttackInstance.NoHitWave;

    /// <summary>Which way a shadow finisher takes; an <see cref="IShadowFinisher"/> chooses it himself.</summary>
    public bool ForceShadowFinisherBoomerang { get; init; }
    public bool ForceShadowFinisherFlyToMark { get; init; }
    public Action? OnShadowFinisherArrival { get; init; }

    /// <summary>Null as soon as the target is gone, also when its body lives on as somebody else.</summary>
    public SceneObject? TargetTransform => _target.Now;

    /// <summary>Null in the same way, or what he left behind would spare the next one who gets his body.</summary>
    public GridEntity? OriginalGridEntity => _source.Now;

    /// <summary>To whom a weapon comes back. What flies on may still hit in his name when he is gone.</summary>
    public SceneObject? Thrower => _owner.Now is { IsActive: true } owner ? owner.Object : null;
}
