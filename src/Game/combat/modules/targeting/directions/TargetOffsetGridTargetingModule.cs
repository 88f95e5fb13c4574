using System.Numerics;

/// <summary>
/// A cell beside the target. A local offset turns with the hit, but left and right are swapped: attacks are tuned to
/// that.
/// </summary>
public sealed class TargetOffsetGridTargetingModule : BaseTargetingModule
{
    public Vector2Int offset;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (CellOf(context.target) is not { } middle)
            return null;
        if (targettingDirection == TargettingDirection.World)
        {
            List<Vector3> places = [];
            Add(places, CellAt(middle, offset));
            return new(places);
        }
        (float sin, float cos) = MathF.SinCos(MathF.Atan2(context.Way.X, context.Way.Y));
        return new([
            middle.vector3Pos + new Vector3(offset.x * cos - offset.y * sin, offset.x * sin + offset.y * cos, 0),
        ]);
    }
}
