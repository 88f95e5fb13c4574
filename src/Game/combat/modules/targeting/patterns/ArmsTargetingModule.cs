/// <summary>Arms of cells that grow out of a middle, the nearest cells first.</summary>
public abstract class ArmsTargetingModule : BaseTargetingModule
{
    /// <summary>The length of each arm.</summary>
    public int radius = 1;

    /// <summary>Hits the middle as well.</summary>
    public bool withMiddle;

    /// <summary>The middle, which comes first, is hit only where no arm has a cell.</summary>
    protected TargetingResult? ArmsOrMiddle(List<Grid> cells)
    {
        if (cells.Count > 1 && !withMiddle)
            cells.RemoveAt(0);
        return ResultOf(cells);
    }
}
