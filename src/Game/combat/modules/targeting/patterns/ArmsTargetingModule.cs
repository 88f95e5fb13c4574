/// <summary>Lines of cells that lead away from a middle, the nearest cells first.</summary>
public abstract class ArmsTargetingModule : BaseTargetingModule
{
    /// <summary>The length of each line.</summary>
    public int radius = 1;

    /// <summary>Hits the middle as well.</summary>
    public bool withMiddle;

    /// <summary>Removes the middle, which is the first cell, unless it is wanted or the only one.</summary>
    protected TargetingResult? ArmsOrMiddle(List<Grid> cells)
    {
        if (cells.Count > 1 && !withMiddle)
            cells.RemoveAt(0);
        return ResultOf(cells);
    }
}
