/// <summary>
/// Finds ways over the cells. There are two searches: <see cref="Find"/> gives the whole way to a cell, and
/// <see cref="FindHunt"/> only the next step towards something that moves. Both use the same memory again each time,
/// since forty foes may ask for their way in a single step.
/// </summary>
sealed class PathSearch(GridRepository cells)
{
    /// <summary>A cell that the search has reached.</summary>
    struct PathNode
    {
        public Grid Grid;

        /// <summary>The node before it on its way; in a hunt, the first step of that way.</summary>
        public int Parent;

        /// <summary>G counts the steps from the start, H the fewest that may be left to the goal.</summary>
        public int G,
            H;
        public bool IsClosed,
            IsBlocked;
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

    readonly PriorityQueue<int> _open = new();

    // Cells that a hunt has put off, with the node from which it would enter them.
    readonly Queue<(Grid Cell, int From)> _afterDetour = new();
    readonly List<(Grid Cell, int From)> _lastResorts = [];
    PathNode[] _nodes = new PathNode[256];
    int _count;

    /// <summary>
    /// The number of this search's first node. Each cell keeps the number of its node, and the numbers go on from
    /// search to search: a smaller one is of an earlier search, so nothing has to be cleared.
    /// </summary>
    long _first = 1;

    public bool Find(Grid start, Grid goal, MovementType moveType, Character actor, int maxIterations, List<Grid> path)
    {
        if (cells.GetGridAt(start.pos) is not { } from || cells.GetGridAt(goal.pos) is not { } to)
            return false;
        Begin();
        Add(from, -1, 0, to, isBlocked: false);
        // The order decides between ways of equal length. It isn't that of Grid.Sides.
        ReadOnlySpan<Vector2Int> sides = [new(0, 1), new(1, 0), new(0, -1), new(-1, 0)];
        for (int i = 0; i <= maxIterations && _open.Count > 0; i++)
        {
            int at = _open.Dequeue(),
                g = _nodes[at].G + 1;
            Grid grid = _nodes[at].Grid;
            if (grid == to)
            {
                Trace(at, path);
                return true;
            }
            _nodes[at].IsClosed = true;
            foreach (Vector2Int side in sides)
            {
                if (cells.GetGridAt(grid.pos + side) is not { } next)
                    continue;
                if (next.searchPlace >= _first)
                    Shorten((int)(next.searchPlace - _first), at, g);
                else
                    Add(
                        next,
                        at,
                        g,
                        to,
                        isBlocked: next != to
                            && !AStarPathfinder.IsAreaPassable(next, actor.data.gridSize, moveType, actor)
                    );
            }
        }
        return false;
    }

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
        Begin();
        _afterDetour.Clear();
        _lastResorts.Clear();
        AddStep(start, 0);
        Span<(Grid Cell, int Rank)> next = [default, default, default, default];
        for (int i = 0; i < _count; i++)
        {
            Grid from = _nodes[i].Grid;
            if (i > 0 && IsBeside(from, at, quarry))
                return _nodes[_nodes[i].Parent].Grid;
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
                        Insert(next[..open], cell, Distance(cell, at) * 4 - (side.x * heading.x + side.y * heading.y));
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

    void Begin()
    {
        _first += _count;
        _count = 0;
        _open.Clear();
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
        if (Distance(from, at) == 1)
            return true;
        if (quarry is null)
            return false;
        foreach (Vector2Int side in Grid.Sides)
            if (cells.GetGridAt(from.pos + side)?.GridEntity == quarry)
                return true;
        return false;
    }

    /// <summary>Adds a node to a hunt. Its parent is the first step of the way that leads to it.</summary>
    void AddStep(Grid grid, int from, int detour = 0) =>
        Add(
            new()
            {
                Grid = grid,
                Parent = from == 0 ? _count : _nodes[from].Parent,
                G = _count == 0 ? 0 : _nodes[from].G + 1 + detour,
            }
        );

    void Add(Grid grid, int parent, int g, Grid goal, bool isBlocked)
    {
        int h = Distance(grid, goal);
        if (!isBlocked)
            _open.Enqueue(_count, g + h);
        Add(
            new()
            {
                Grid = grid,
                Parent = parent,
                G = g,
                H = h,
                IsBlocked = isBlocked,
            }
        );
    }

    void Add(in PathNode node)
    {
        if (_count == _nodes.Length)
            Array.Resize(ref _nodes, _count * 2);
        _nodes[_count] = node;
        node.Grid.searchPlace = _first + _count++;
    }

    /// <summary>Lets the way to a known node lead over that parent, if this makes it shorter.</summary>
    void Shorten(int node, int parent, int g)
    {
        ref PathNode known = ref _nodes[node];
        if (known.IsClosed || known.IsBlocked || g >= known.G)
            return;
        known.Parent = parent;
        known.G = g;
        _open.Enqueue(node, g + known.H);
    }

    void Trace(int goal, List<Grid> path)
    {
        for (int at = goal; at >= 0; at = _nodes[at].Parent)
            path.Add(_nodes[at].Grid);
        path.Reverse();
    }

    static int Distance(Grid a, Grid b) => Math.Abs(a.x - b.x) + Math.Abs(a.y - b.y);
}
