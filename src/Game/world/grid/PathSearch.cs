/// <summary>
/// Finds the next step towards something, for callers who ask again after each step, since it may move. It uses the
/// same memory again each time: forty foes may ask for their way in a single step.
/// </summary>
sealed class PathSearch(GridRepository cells)
{
    /// <summary>A cell that the search has reached.</summary>
    struct PathNode
    {
        public Grid Grid;

        /// <summary>The node of the first step on the way that leads here.</summary>
        public int FirstStep;

        /// <summary>The number of steps from the start. A detour counts as well.</summary>
        public int G;
    }

    /// <summary>How a hunt uses a cell.</summary>
    enum Passage
    {
        Closed,
        Open,

        /// <summary>Harmless now, but better avoided: only if the way around takes too long.</summary>
        AfterDetour,

        /// <summary>Only if there is no other way at all.</summary>
        LastResort,
    }

    /// <summary>
    /// How many more steps a hunt takes to get around a harmless trap or one of the hero's own mines.
    /// </summary>
    const int LongestDetour = 8;

    // Cells that a hunt has put off, with the node from which it would enter them.
    readonly Queue<(Grid Cell, int From)> _afterDetour = new();
    readonly List<(Grid Cell, int From)> _lastResorts = [];
    PathNode[] _nodes = new PathNode[256];
    int _count;

    /// <summary>The <see cref="Grid.searchPlace"/> of the first node.</summary>
    long _first;

    /// <summary>
    /// The first step of a shortest way to a cell beside the quarry; null when there is no way. Of several equally
    /// short ways it takes the straightest.
    /// </summary>
    /// <param name="at">Where the quarry is. A large one covers other cells too.</param>
    /// <param name="heading">Where the hunter is going now.</param>
    /// <param name="isCareful">Avoids what a player wouldn't want his hero to step on.</param>
    /// <param name="shunned">A cell through which the way must not lead.</param>
    /// <param name="seesPast">
    /// If there is no other way, one may lead through cells that hurt, are occupied, or hold something that can be
    /// broken. It passes as few of them as possible.
    /// </param>
    public Grid? FindHunt(
        Grid start,
        Grid at,
        GridEntity? quarry,
        Vector2Int heading,
        bool isCareful = false,
        Grid? shunned = null,
        bool seesPast = false
    )
    {
        _count = 0;
        _first = cells.NextSearchPlace;
        _afterDetour.Clear();
        _lastResorts.Clear();
        AddStep(start, 0);
        Span<(Grid Cell, int Rank)> next = [default, default, default, default];
        for (int i = 0; i < _count; i++)
        {
            Grid from = _nodes[i].Grid;
            if (i > 0 && IsBeside(from, at, quarry))
                return _nodes[_nodes[i].FirstStep].Grid;
            int open = 0;
            foreach (Vector2Int side in Grid.Sides)
            {
                if (cells.GetGridAt(from.pos + side) is not { } cell || cell.searchPlace >= _first || cell == shunned)
                    continue;
                switch (PassageOf(cell, isCareful, seesPast))
                {
                    case Passage.Open:
                        open++;
                        // Cells nearer to the quarry come first, and of equally near ones the cell straight ahead.
                        Insert(next[..open], cell, cell.StepsTo(at) * 4 - (side.x * heading.x + side.y * heading.y));
                        break;
                    case Passage.AfterDetour:
                        _afterDetour.Enqueue((cell, i));
                        break;
                    case Passage.LastResort:
                        _lastResorts.Add((cell, i));
                        break;
                }
            }
            foreach ((Grid cell, _) in next[..open])
                AddStep(cell, i);
            EndDetours(i);
            if (i == _count - 1)
                TakeLastResorts();
        }
        return null;
    }

    /// <summary>A hero who steps there now eats food that he doesn't need yet.</summary>
    public static bool WastesFood(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is ItemEntity food && ConsumableItem.IsWasted(food.thisItemData))
                return true;
        return false;
    }

    /// <summary>
    /// Puts a cell into a ranked list that has one free place. Cells of equal rank stay as they come.
    /// </summary>
    static void Insert(Span<(Grid Cell, int Rank)> ranked, Grid cell, int rank)
    {
        int place = ranked.Length - 1;
        for (; place > 0 && ranked[place - 1].Rank > rank; place--)
            ranked[place] = ranked[place - 1];
        ranked[place] = (cell, rank);
    }

    /// <summary>Opens the cells that were put off, once the way around each is too long or there is none.</summary>
    void EndDetours(int at)
    {
        while (
            _afterDetour.TryPeek(out (Grid Cell, int From) trap)
            && (at == _count - 1 || _nodes[at].G >= _nodes[trap.From].G + LongestDetour)
        )
        {
            _afterDetour.Dequeue();
            if (trap.Cell.searchPlace < _first)
                AddStep(trap.Cell, trap.From, LongestDetour);
        }
    }

    /// <summary>Called when all other cells were searched.</summary>
    void TakeLastResorts()
    {
        foreach ((Grid cell, int before) in _lastResorts)
            if (cell.searchPlace < _first)
                AddStep(cell, before);
        _lastResorts.Clear();
    }

    static Passage PassageOf(Grid cell, bool isCareful, bool seesPast)
    {
        if (cell.IsFree && !(isCareful && IsShunned(cell)))
            return isCareful && (cell.HasTrap || MinefieldMine.IsWastedOn(cell)) ? Passage.AfterDetour : Passage.Open;
        return seesPast && IsBarred(cell) ? Passage.LastResort : Passage.Closed;
    }

    /// <summary>A step there leads out of the room, hurts, or eats food that the hero doesn't need yet.</summary>
    static bool IsShunned(Grid cell) => cell.IsDoorway || cell.IsTrapped || DangerArea.LiesOn(cell) || WastesFood(cell);

    /// <summary>A step there hurts, or somebody stands there who may leave, or something that can be broken.</summary>
    static bool IsBarred(Grid cell) =>
        cell is { IsWalkable: true, IsDoorway: false }
        && (
            cell.IsFree
            || cell.GridEntity is GridFeature { IsBreakable: true }
            || (cell.GridEntity ?? cell.ReservedBy) is Character
        );

    bool IsBeside(Grid from, Grid at, GridEntity? quarry)
    {
        if (from.StepsTo(at) == 1)
            return true;
        if (quarry is null)
            return false;
        foreach (Vector2Int side in Grid.Sides)
            if (cells.GetGridAt(from.pos + side)?.GridEntity == quarry)
                return true;
        return false;
    }

    void AddStep(Grid grid, int from, int detour = 0)
    {
        if (_count == _nodes.Length)
            Array.Resize(ref _nodes, _count * 2);
        _nodes[_count] = new()
        {
            Grid = grid,
            FirstStep = from == 0 ? _count : _nodes[from].FirstStep,
            G = _count == 0 ? 0 : _nodes[from].G + 1 + detour,
        };
        _count++;
        grid.searchPlace = cells.NextSearchPlace++;
    }
}
