/// <summary>Arms of cells that grow out of a middle, the nearest cells first.</summary>
public abstract class ArmsTargetingModule : BaseTargetingModule
{
    /// <summary>The length of each arm.</summary>
    public int radius = 1;

    /// <summary>The middle, which comes first, is hit only where no arm has a cell.</summary>
    protected static TargetingResult? ArmsOrMiddle(List<Grid> cells)
    {
        if (cells.Count > 1) cells.RemoveAt(0);
        return ResultOf(cells);
    }
}
