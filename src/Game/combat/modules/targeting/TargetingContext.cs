using System.Numerics;
using Engine;

/// <summary>Who aims at whom, and a vector: a direction for effects and enemies, a place for other attacks.</summary>
/// <param name="isPoint">Whether the vector is a place instead of a direction.</param>
public sealed class TargetingContext(
    SceneObject? caster,
    SceneObject? target,
    Vector3 targetingDirection,
    bool isPoint = false
)
{
    public readonly SceneObject? caster = caster;
    public readonly SceneObject? target = target;
    public readonly Vector3 targetingDirection = targetingDirection;

    /// <summary>The given direction, or zero if the vector is a place.</summary>
    public Vector3 Way => isPoint ? default : targetingDirection;
}
