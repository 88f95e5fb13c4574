using System.Numerics;

/// <summary>A line of cells that ends where the map ends. Only the four sides have one.</summary>
public abstract class LineTargetingModule : BaseTargetingModule
{
    public int distance = 1;

    protected TargetingResult? From(Grid? start, Direction direction)
    {
        if (start is null || direction is not (Direction.Up or Direction.Down or Direction.Left or Direction.Right)) return null;
        List<Vector3> places = [];
        for (int far = 1; far <= distance && GridRepository.Instance?.GetGridInDirection(start, direction) is { } next; far++)
        {
            places.Add(next.vector3Pos);
            start = next;
        }
        return ResultOf(places);
    }
}
