using System.Numerics;
using Engine;

/// <summary>The cell of the target, or of the caster when there is no target.</summary>
public sealed class TargetSelfPositionTargetingModule : BaseTargetingModule
{
    public override TargetingResult FindTargets(TargetingContext context) =>
        new([PlaceOf(context.target) ?? PlaceOf(context.caster) ?? context.targetingDirection]);

    static Vector3? PlaceOf(SceneObject? thing) =>
        thing is { IsAlive: true } ? CellOf(thing)?.vector3Pos ?? new(thing.Position, 0) : null;
}
