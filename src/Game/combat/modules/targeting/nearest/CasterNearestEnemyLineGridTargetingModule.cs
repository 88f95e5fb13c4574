/// <summary>The cell of the nearest foe, and lines that lead away from it.</summary>
public sealed class CasterNearestEnemyLineGridTargetingModule : NearestEnemyTargetingModule
{
    /// <summary>The length of each line, including the foe's own cell.</summary>
    public int lineRange = 3;
    public bool up = true,
        down = true,
        left = true,
        right = true;

    public CasterNearestEnemyLineGridTargetingModule() => searchRange = 5;

    protected override List<Grid> ShapeAround(Grid middle)
    {
        List<Grid> cells = [middle];
        if (up)
            AddLine(cells, middle, new(0, 1));
        if (down)
            AddLine(cells, middle, new(0, -1));
        if (left)
            AddLine(cells, middle, new(-1, 0));
        if (right)
            AddLine(cells, middle, new(1, 0));
        return cells;
    }

    /// <summary>The line continues behind gaps in the map.</summary>
    void AddLine(List<Grid> cells, Grid middle, Vector2Int way)
    {
        for (int far = 1; far < lineRange; far++)
            if (CellAt(middle, way * far) is { } cell)
                cells.Add(cell);
    }
}
