using System.Numerics;
using Engine;

/// <summary>What an attack hands to the one that carries it.</summary>
public readonly record struct AttackExecutionContext(
    AttackSystem OwnerSystem,
    AttackData AttackData,
    AttackInstance AttackInstance,
    GridEntity? OriginalGridEntity,
    Vector3 SpawnPosition,
    SceneObject? TargetTransform,
    Vector3? TargetPosition,
    IReadOnlyList<AttackModifier>? OneTimeModifiers,
    bool IsDuplicateProjectile,
    int HitWaveSerial,
    bool ForceShadowFinisherBoomerang,
    bool ForceShadowFinisherFlyToMark,
    Action? OnShadowFinisherArrival)
{
    readonly Ref<SceneObject> _target = TargetTransform;

    /// <summary>Null as soon as the target is gone, also when its body lives on as somebody else.</summary>
    public SceneObject? TargetTransform => _target.Now;
}
