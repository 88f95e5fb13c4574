using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Everything an effect needs to know when it runs.</summary>
public sealed record EffectContext
{
    public SceneObject? CasterObject { get; init; }
    public SceneObject? TargetObject { get; init; }
    public Vector3 inComingDirection { get; init; }
    public Vector3 effectPosition { get; init; }

    /// <summary>For effects of hits: the middle of the area that has hit.</summary>
    public Vector3 AreaMiddle { get; init; }
    public BaseTargetingModule? targetingData { get; init; }

    internal Character? Caster => CasterObject is { IsAlive: true } caster ? caster.Get<Character>() : null;

    /// <summary>Runs a routine that ends with its caster. It isn't started if he is gone already.</summary>
    internal void RunOnCaster(IEnumerator steps)
    {
        if (Caster is { IsActive: true } caster)
            caster.Run(steps);
    }

    /// <summary>The targets that the effect chooses itself. They needn't be those who were hit.</summary>
    internal TargetingResult? FindTargets() =>
        targetingData?.FindTargets(new(CasterObject, TargetObject, inComingDirection));
}
