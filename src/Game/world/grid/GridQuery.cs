/// <summary>
/// Finds the cells in a shape around a cell, and the characters on them. Attacks strike in the order of the results, so
/// that order must not change. Searches and sight have a file of their own.
/// </summary>
public static partial class GridQuery
{
    /// <summary>
    /// The centre comes first if the condition accepts it, then distance by distance up, down, left
    /// and right, so nearer cells come before farther ones. Length 2 gives at most 1 + 2 × 4 = 9
    /// cells, and length 0 only the centre.
    /// </summary>
    public static List<Grid> GetCrossGrids(Grid? centerGrid, int length, Predicate<Grid>? condition = null)
    {
        List<Grid> found = Begin(centerGrid, condition);
        for (int d = 1; d <= length; d++)
        {
            Add(found, centerGrid, 0, d, condition);
            Add(found, centerGrid, 0, -d, condition);
            Add(found, centerGrid, -d, 0, condition);
            Add(found, centerGrid, d, 0, condition);
        }
        return found;
    }

    /// <summary>
    /// The centre, then the four diagonal arms from the inside outwards. A null centre gives an
    /// empty list.
    /// </summary>
    public static List<Grid> GetXGrids(Grid? centerGrid, int length, Predicate<Grid>? condition = null)
    {
        List<Grid> found = Begin(centerGrid, condition);
        AddDiagonals(found, centerGrid, length, condition);
        return found;
    }

    /// <summary>The cross, then the diagonals.</summary>
    public static List<Grid> GetStarGrids(Grid? centerGrid, int length, Predicate<Grid>? condition = null)
    {
        // This list already holds the centre, and AddDiagonals adds only cells off both axes, so
        // no cell comes twice.
        List<Grid> found = GetCrossGrids(centerGrid, length, condition);
        AddDiagonals(found, centerGrid, length, condition);
        return found;
    }

    /// <summary>Without the centre cell. Empty for directions other than the four sides.</summary>
    public static List<Grid> GetLineGrids(
        Grid? centerGrid,
        Direction direction,
        int length,
        Predicate<Grid>? condition = null
    )
    {
        List<Grid> found = [];
        // For a diagonal GetGridInDirection returns its start, so without this check the loop
        // would add the centre again and again.
        if (!IsSide(direction))
            return found;
        Grid? at = centerGrid;
        for (int far = 1; far <= length; far++)
        {
            // A null centre gives null here too, so the result is then empty.
            at = GridRepository.Instance.GetGridInDirection(at, direction);
            if (at is null)
                break;
            // A refused cell is only left out and the line goes on behind it; just the edge of the
            // world ends it.
            if (condition?.Invoke(at) != false)
                found.Add(at);
        }
        return found;
    }

    /// <summary>
    /// Ordered by distance, not from left to right: with the centre at x = 5 and a span of 2, the
    /// cells come as 5, 4, 6, 3, 7.
    /// </summary>
    public static List<Grid> GetRowGrids(Grid? centerGrid, int span, Predicate<Grid>? condition = null)
    {
        List<Grid> found = Begin(centerGrid, condition);
        for (int d = 1; d <= span; d++)
        {
            Add(found, centerGrid, -d, 0, condition);
            Add(found, centerGrid, d, 0, condition);
        }
        return found;
    }

    /// <summary>
    /// Like GetRowGrids but upright, with the upper cell before the lower one at each distance.
    /// </summary>
    public static List<Grid> GetColGrids(Grid? centerGrid, int span, Predicate<Grid>? condition = null)
    {
        List<Grid> found = Begin(centerGrid, condition);
        for (int d = 1; d <= span; d++)
        {
            Add(found, centerGrid, 0, d, condition);
            Add(found, centerGrid, 0, -d, condition);
        }
        return found;
    }

    /// <summary>A square of (2 × size - 1) cells a side, column by column from below.</summary>
    public static List<Grid> GetMatrixGrids(Grid? centerGrid, int size, Predicate<Grid>? condition = null)
    {
        List<Grid> found = [];
        // The reach to each side leaves out the centre: size 3 passes 2, for 2 + 1 + 2 = 5 cells a
        // side.
        foreach (Grid cell in new CellSquare(centerGrid, size - 1))
            if (condition?.Invoke(cell) != false)
                found.Add(cell);
        return found;
    }

    // A large character is in these lists once for each cell of the shape that he covers.

    public static List<Character> GetLineCharacters(
        Grid? centerGrid,
        Direction direction,
        int length,
        Predicate<Character>? characterCondition = null
    ) => On(GetLineGrids(centerGrid, direction, length), characterCondition);

    public static List<Character> GetMatrixCharacters(
        Grid? centerGrid,
        int size,
        Predicate<Character>? characterCondition = null
    ) => On(GetMatrixGrids(centerGrid, size), characterCondition);

    /// <summary>
    /// The length counts to each side, so 2 looks at up to five cells, the centre among them.
    /// </summary>
    public static List<Character> GetRowCharacters(
        Grid? centerGrid,
        int length,
        Predicate<Character>? characterCondition = null
    ) => On(GetRowGrids(centerGrid, length), characterCondition);

    static bool IsSide(Direction direction) =>
        direction is Direction.Up or Direction.Down or Direction.Left or Direction.Right;

    /// <summary>
    /// Without a condition the comparison is null == false, which doesn't hold, so the centre is
    /// taken. The list is new on each call, so callers can go on adding to it.
    /// </summary>
    static List<Grid> Begin(Grid? center, Predicate<Grid>? condition) =>
        center is null || condition?.Invoke(center) == false ? [] : [center];

    /// <summary>
    /// Skips a place outside the active world, and the caller's loop goes on with the next one.
    /// </summary>
    static void Add(List<Grid> found, Grid? center, int dx, int dy, Predicate<Grid>? condition)
    {
        if (
            center is not null
            && GridRepository.Instance.GetGridAt(center.x + dx, center.y + dy) is { } grid
            && condition?.Invoke(grid) != false
        )
            found.Add(grid);
    }

    /// <summary>
    /// Leaves the centre to the caller. The distance counts along both axes: d = 2 adds the cells
    /// at (2, 2), (2, -2), (-2, 2) and (-2, -2).
    /// </summary>
    static void AddDiagonals(List<Grid> found, Grid? center, int length, Predicate<Grid>? condition)
    {
        for (int d = 1; d <= length; d++)
        {
            Add(found, center, d, d, condition);
            Add(found, center, d, -d, condition);
            Add(found, center, -d, d, condition);
            Add(found, center, -d, -d, condition);
        }
    }

    /// <summary>
    /// Keeps the order of the cells, and passes over empty ones and those with a feature. The
    /// condition is asked once for each cell, so more than once for a large character.
    /// </summary>
    static List<Character> On(List<Grid> grids, Predicate<Character>? condition)
    {
        List<Character> found = [];
        foreach (Grid grid in grids)
            if (grid.GridEntity is Character character && condition?.Invoke(character) != false)
                found.Add(character);
        return found;
    }
}
