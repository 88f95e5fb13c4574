/// <summary>
/// A cell and all cells around it, column by column from below. Going through them allocates nothing.
/// </summary>
/// <param name="middle">Null for no cells at all.</param>
/// <param name="reach">How many cells to each side.</param>
public readonly struct CellSquare(Grid? middle, int reach)
{
    public Enumerator GetEnumerator() => new(middle, reach);

    /// <summary>Whether any cell of the square is occupied by it.</summary>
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
        Footprint.Enumerator _places;

        internal Enumerator(Grid? middle, int reach)
        {
            Current = middle!; // Nobody reads it before the first step, and without a middle there is none.
            if (middle is null)
                return;
            _cells = GridRepository.Instance;
            _places = new Footprint(middle.pos, new(2 * reach + 1, 2 * reach + 1)).GetEnumerator();
        }

        public Grid Current { get; private set; }

        public bool MoveNext()
        {
            while (_cells is not null && _places.MoveNext())
            {
                if (_cells.GetGridAt(_places.Current) is not { } cell)
                    continue;
                Current = cell;
                return true;
            }
            return false;
        }
    }
}
