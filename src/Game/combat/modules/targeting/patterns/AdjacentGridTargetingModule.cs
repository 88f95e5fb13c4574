using System.Numerics;
using Engine;

/// <summary>The cells of a square around somebody, without his own, column by column from the bottom.</summary>
public abstract class AdjacentGridTargetingModule : BaseTargetingModule
{
    /// <summary>Also includes the cells that lie exactly on the diagonals.</summary>
    public bool includeDiagonal = true;
    public int range = 1;

    /// <summary>Leaves out the inner square of this range.</summary>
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

    /// <summary>Whether the cell at this offset belongs to the pattern.</summary>
    protected virtual bool Has(int x, int y)
    {
        int ring = Math.Max(Math.Abs(x), Math.Abs(y));
        bool isOnDiagonal = Math.Abs(x) == Math.Abs(y);
        return ring > innerExcludeRange
            && (includeDiagonal || !isOnDiagonal)
            && !(excludeCenterColumn && x == 0)
            && !(excludeCenterRow && y == 0);
    }
}
