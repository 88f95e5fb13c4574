using System.Numerics;
using Engine;

/// <summary>Who aims, at whom, and a vector whose meaning the caller decides.</summary>
/// <param name="isPoint">The vector is a place, so it says nothing of a direction.</param>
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

    /// <summary>The way that was given. Nothing when that was a place.</summary>
    public Vector3 Way => isPoint ? default : targetingDirection;
}
