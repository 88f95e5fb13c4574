using System.Collections;
using System.Numerics;
using Engine;

/// <summary>One run of an effect.</summary>
public sealed record EffectContext
{
    public SceneObject? CasterObject { get; init; }
    public SceneObject? TargetObject { get; init; }
    public Vector3 inComingDirection { get; init; }
    public Vector3 effectPosition { get; init; }

    /// <summary>The middle of the area that has hit, for effects of hits.</summary>
    public Vector3 AreaMiddle { get; init; }
    public BaseTargetingModule? targetingData { get; init; }

    internal Character? Caster => CasterObject is { IsAlive: true } caster ? caster.Get<Character>() : null;

    /// <summary>Ends with its caster. Of those whom nobody cast nothing comes later.</summary>
    internal void RunOnCaster(IEnumerator steps)
    {
        if (CasterObject is { IsActive: true } caster)
            (Caster ?? caster.Need<Component>()).Run(steps);
    }

    /// <summary>Whom the effect itself aims at, which needn't be who was hit.</summary>
    internal TargetingResult? FindTargets() =>
        targetingData?.FindTargets(new(CasterObject, TargetObject, inComingDirection));
}
