using System.Numerics;

/// <summary>
/// One cell at an offset from the caster. If the map has none there, the result is empty, but not null.
/// </summary>
public class CasterOffsetGridTargetingModule : BaseTargetingModule
{
    public Vector2Int offset;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not { } caster)
            return null;
        List<Vector3> places = [];
        if (caster.ThisGrid is { } middle)
            Add(places, CellAt(middle, offset, caster.Direction));
        return new(places);
    }
}
