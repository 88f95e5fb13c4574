using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The cells that an enemy covers. Large enemies cover several, and each of those cells refers to its enemy.
/// </summary>
public partial class Enemy
{
    readonly List<Grid> _occupiedGrids = [],
        _prevOccupiedGrids = [],
        _wantedGrids = [];

    public override bool IsLeavingGrid
    {
        get
        {
            foreach (Grid cell in _prevOccupiedGrids)
                if (IsLeft(cell))
                    return true;
            return false;
        }
    }

    /// <summary>
    /// Occupies all cells that it needs there, or none. Unlike other characters, an enemy may occupy cells on which it
    /// already stands.
    /// </summary>
    public override bool SetGrid([NotNullWhen(true)] Grid? newGrid)
    {
        if (newGrid is null || !FitsOn(newGrid))
            return false;
        _occupiedGrids.Clear();
        _occupiedGrids.AddRange(_wantedGrids);
        foreach (Grid cell in _occupiedGrids)
            cell.GridEntity = this;
        ThisGrid = newGrid;
        Vector3Pos = newGrid.vector3Pos;
        UpdateSortingOrder();
        return true;
    }

    public override bool GridClear()
    {
        Free(_occupiedGrids);
        Free(_prevOccupiedGrids);
        return base.GridClear();
    }

    public override void StartMoveToGrid(Grid newGrid)
    {
        SettleMove();
        _prevOccupiedGrids.Clear();
        _prevOccupiedGrids.AddRange(_occupiedGrids);
        base.StartMoveToGrid(newGrid);
    }

    public override void ReleasePreviousGrid()
    {
        // Loops over a copy: leaving a cell may kill the enemy, which clears the list.
        foreach (Grid cell in _prevOccupiedGrids.ToArray())
            if (IsLeft(cell))
            {
                Game.Own<Sight>().Remember(this, cell);
                Leave(cell);
            }
        UpdateSortingOrder();
    }

    public override void CompleteMoveToGrid(Grid newGrid)
    {
        newGrid.ReleaseReservation(this);
        Grid? reached = ThisGrid;
        foreach (Grid cell in _occupiedGrids.ToArray())
            if (!_prevOccupiedGrids.Contains(cell) && !Enter(cell, reached))
                return;
    }

    /// <summary>The nearest cell on which it could land if all characters there made room.</summary>
    public Grid? FindLanding(Grid near)
    {
        const int Farthest = 4;
        for (int far = 0; far <= Farthest; far++)
        for (int dx = -far; dx <= far; dx++)
        for (int dy = -far; dy <= far; dy++)
            if (
                Math.Max(Math.Abs(dx), Math.Abs(dy)) == far
                && GridRepository.Instance.GetGridAt(near.x + dx, near.y + dy) is { } cell
                && CanLandOn(cell)
            )
                return cell;
        return null;
    }

    protected override bool FitsOn(Grid grid)
    {
        if (!FindFootprint(grid))
            return false;
        foreach (Grid cell in _wantedGrids)
            if (!cell.IsOccupiable(this))
                return false;
        return true;
    }

    protected override void ClearWay(Grid newGrid)
    {
        if (!FindFootprint(newGrid))
            return;
        foreach (Grid cell in _wantedGrids.ToArray())
            base.ClearWay(cell);
    }

    bool CanLandOn(Grid grid)
    {
        if (!FindFootprint(grid))
            return false;
        foreach (Grid cell in _wantedGrids)
            if (!cell.IsWalkable || cell.GridEntity is not (null or Character))
                return false;
        return true;
    }

    /// <summary>
    /// Fills _wantedGrids with the cells that it would cover. False if some of them lie outside the map.
    /// </summary>
    bool FindFootprint(Grid anchor)
    {
        _wantedGrids.Clear();
        foreach (Vector2Int place in new Footprint(anchor.pos, data.gridSize))
        {
            if (GridRepository.Instance.GetGridAt(place) is not { } cell)
                return false;
            _wantedGrids.Add(cell);
        }
        return true;
    }

    /// <summary>Makes the collider of a large enemy cover all of its cells.</summary>
    void FitToFootprint(BoxShape body)
    {
        const float Gap = 0.2f;
        Vector2Int size = data.gridSize;
        if (size == new Vector2Int(1, 1))
            return;
        body.size = new(size.x - Gap, size.y - Gap);
        // If the size is even, the middle of the body lies between two cells.
        body.offset = new((size.x - 1) % 2 / 2f, (size.y - 1) % 2 / 2f);
    }

    bool IsLeft(Grid cell) => cell.GridEntity == this && !_occupiedGrids.Contains(cell);

    void Free(List<Grid> cells)
    {
        foreach (Grid cell in cells)
            if (cell.GridEntity == this)
            {
                Game.Own<Sight>().Remember(this, cell);
                cell.ClearMainEntity();
            }
        cells.Clear();
    }
}
