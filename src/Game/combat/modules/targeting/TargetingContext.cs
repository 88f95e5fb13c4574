using System.Numerics;
using Engine;

/// <summary>Who aims, at whom, and a vector whose meaning the caller decides.</summary>
public sealed class TargetingContext(SceneObject? caster, SceneObject? target, Vector3 targetingDirection)
{
    public readonly SceneObject? caster = caster;
    public readonly SceneObject? target = target;
    public readonly Vector3 targetingDirection = targetingDirection;
}
