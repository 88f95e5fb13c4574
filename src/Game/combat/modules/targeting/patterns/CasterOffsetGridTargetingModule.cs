using System.Numerics;

/// <summary>One cell beside the caster. Where there is none he gets an answer all the same, an empty one.</summary>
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
