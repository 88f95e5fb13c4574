using System.Numerics;
using Engine;

/// <summary>The square around somebody, without his own cell, column by column from below.</summary>
public abstract class AdjacentGridTargetingModule : BaseTargetingModule
{
    /// <summary>Cells on both diagonals count, too, at any distance.</summary>
    public bool includeDiagonal = true;
    public int range = 1;

    /// <summary>Leaves out the square of this range in the middle.</summary>
    public int innerExcludeRange;
    public bool excludeCenterColumn,
        excludeCenterRow;

    protected TargetingResult? Around(SceneObject? anchor)
    {
        if (EntityOf(anchor) is not Character { ThisGrid: { } middle })
            return null;
        List<Vector3> places = [];
        for (int x = -range; x <= range; x++)
        for (int y = -range; y <= range; y++)
            if (Has(x, y))
                Add(places, CellAt(middle, new(x, y)));
        return ResultOf(places);
    }

    protected virtual bool Has(int x, int y) =>
        !(excludeCenterColumn && x == 0)
        && !(excludeCenterRow && y == 0)
        && (Math.Abs(x) > innerExcludeRange || Math.Abs(y) > innerExcludeRange)
        && (includeDiagonal || Math.Abs(x) != Math.Abs(y));
}
