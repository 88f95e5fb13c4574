/// <summary>A line of cells that ends where the map ends. Only the four sides have one.</summary>
public abstract class LineTargetingModule : BaseTargetingModule
{
    public int distance = 1;

    protected TargetingResult? From(Grid? start, Direction direction) =>
        ResultOf(GridQuery.GetLineGrids(start, direction, distance));
}
