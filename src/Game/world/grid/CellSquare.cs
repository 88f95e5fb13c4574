/// <summary>
/// The cells around a middle and that one too, column by column from below. Going through them leaves no garbage.
/// </summary>
/// <param name="middle">Null for no cells at all.</param>
/// <param name="reach">So many cells to each side.</param>
public readonly struct CellSquare(Grid? middle, int reach)
{
    public Enumerator GetEnumerator() => new(middle, reach);

    /// <summary>With any of the cells that it covers.</summary>
    public bool Holds(GridEntity who)
    {
        foreach (Grid cell in this)
            if (cell.GridEntity == who)
                return true;
        return false;
    }

    public struct Enumerator
    {
        readonly GridRepository? _cells;
        readonly Vector2Int _last;
        readonly int _lowest;
        int _x,
            _y;

        internal Enumerator(Grid? middle, int reach)
        {
            Current = middle!; // Nobody reads it before the first step, and without a middle there is none.
            if (middle is null)
                return;
            _cells = GridRepository.Instance;
            _last = new(middle.x + reach, middle.y + reach);
            _lowest = middle.y - reach;
            (_x, _y) = (middle.x - reach, _lowest - 1);
        }

        public Grid Current { get; private set; }

        public bool MoveNext()
        {
            while (_cells is not null)
            {
                if (++_y > _last.y)
                    (_x, _y) = (_x + 1, _lowest);
                if (_x > _last.x)
                    return false;
                if (_cells.GetGridAt(_x, _y) is not { } cell)
                    continue;
                Current = cell;
                return true;
            }
            return false;
        }
    }
}
