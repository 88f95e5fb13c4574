/// <summary>A line of cells that ends where the map ends. It can only lead in the four main directions.</summary>
public abstract class LineTargetingModule : BaseTargetingModule
{
    public int distance = 1;

    protected TargetingResult? From(Grid? start, Direction direction) =>
        ResultOf(GridQuery.GetLineGrids(start, direction, distance));
}
