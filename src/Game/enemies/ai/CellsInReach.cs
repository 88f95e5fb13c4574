using Engine;

/// <summary>
/// The free cells to which others lead from a hero's, the nearest first. Foes ask in each step, so there is only one of
/// these, which leaves nothing behind: look through it once, and not while somebody else does.
/// </summary>
sealed class CellsInReach
{
    /// <summary>So many steps lead out of the red even along a wall, past a row of foes.</summary>
    const int MostSteps = 5;

    readonly List<(Grid Cell, int Steps)> _reached = [];
    int _from;
    Direction _side;
    bool _avoidsRed;
    Grid? _without;
    Character? _leaving;

    /// <summary>The cell, and how many steps it takes to get there.</summary>
    public (Grid Cell, int Steps) Current => _reached[^1];

    /// <param name="without">A cell that counts as taken.</param>
    /// <param name="leaving">Somebody whose cell counts as free.</param>
    public static CellsInReach From(Grid start, bool avoidsRed = false, Grid? without = null, Character? leaving = null)
    {
        CellsInReach cells = Game.Own<CellsInReach>();
        cells._reached.Clear();
        cells._reached.Add((start, 0));
        (cells._from, cells._side) = (0, Direction.Up);
        (cells._avoidsRed, cells._without, cells._leaving) = (avoidsRed, without, leaving);
        return cells;
    }

    public CellsInReach GetEnumerator() => this;

    public bool MoveNext()
    {
        for (; _from < _reached.Count && _reached[_from].Steps < MostSteps; _from++, _side = Direction.Up)
            while (_side <= Direction.Right)
                if (Character.Ahead(_reached[_from].Cell, _side++) is { } cell && IsOpen(cell) && !IsReached(cell))
                {
                    _reached.Add((cell, _reached[_from].Steps + 1));
                    return true;
                }
        return false;
    }

    bool IsOpen(Grid cell) =>
        cell != _without
        && (cell.IsFree || _leaving is not null && cell.GridEntity == _leaving)
        && !(_avoidsRed && Red.LiesOn(cell));

    bool IsReached(Grid cell)
    {
        foreach ((Grid reached, _) in _reached)
            if (reached == cell)
                return true;
        return false;
    }
}
