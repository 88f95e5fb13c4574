using System.Numerics;

/// <summary>Any shape, given cell by cell. A cell that is listed twice is hit twice.</summary>
public abstract class OffsetsTargetingModule : BaseTargetingModule
{
    public Vector2Int[]? offsets;

    protected TargetingResult? Around(Grid? middle, Direction facing)
    {
        if (middle is null || offsets is null)
            return null;
        List<Vector3> places = [];
        foreach (Vector2Int offset in offsets)
            Add(places, CellAt(middle, offset, facing));
        return ResultOf(places);
    }
}
