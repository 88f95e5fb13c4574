/// <summary>One search after the other in the same memory: forty foes may ask for their way in a single step.</summary>
sealed class PathSearch(GridRepository cells)
{
    struct PathNode
    {
        public Grid Grid;
        public int Parent,
            G,
            H;
        public bool IsClosed,
            IsBlocked;
    }

    /// <summary>How many steps more a way may take around a trap that does nothing, or the hero's own mine.</summary>
    const int LongestDetour = 8;

    readonly PriorityQueue<int> _open = new();
    readonly Queue<(Grid Cell, int From)> _asleep = new();
    readonly List<(Grid Cell, int From)> _barred = [];
    PathNode[] _nodes = new PathNode[256];
    int _count;

    // Each cell keeps the number of its node. Numbers go on from search to search, so older ones need no clearing.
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
    /// The first cell of a shortest way to one beside the quarry; null when there is none. Of equal ways it takes the
    /// straighter one.
    /// </summary>
    /// <param name="at">Where the quarry is. Large ones cover other cells too.</param>
    /// <param name="isCareful">The way leads around what nobody wants to walk over unasked.</param>
    /// <param name="shunned">No way leads through it.</param>
    /// <param name="seesPast">
    /// Where nothing else leads there, the way goes on behind what hurts, stands there or can be broken, past as few as
    /// possible.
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
        _asleep.Clear();
        _barred.Clear();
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
                if (cell.IsFree && !(isCareful && IsShunned(cell)))
                {
                    if (isCareful && (cell.HasTrap || MinefieldMine.IsWastedOn(cell)))
                    {
                        _asleep.Enqueue((cell, i));
                        continue;
                    }
                    open++;
                    // Nearer ones first, then the one ahead.
                    Insert(next[..open], cell, Distance(cell, at) * 4 - (side.x * heading.x + side.y * heading.y));
                }
                else if (seesPast && IsBarred(cell))
                    _barred.Add((cell, i));
            }
            foreach ((Grid cell, _) in next[..open])
                AddStep(cell, i);
            GoOnOverTraps(i);
            if (i == _count - 1)
                GoOnBehindBars();
        }
        return null;
    }

    /// <summary>Whoever steps there eats what would heal him later.</summary>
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

    /// <summary>Goes on over what does no harm, once the way around it is too long or there is none.</summary>
    void GoOnOverTraps(int at)
    {
        while (
            _asleep.TryPeek(out (Grid Cell, int From) trap)
            && (at == _count - 1 || _nodes[at].G >= _nodes[trap.From].G + LongestDetour)
        )
        {
            _asleep.Dequeue();
            if (trap.Cell.searchPlace < _first)
                AddStep(trap.Cell, trap.From, LongestDetour);
        }
    }

    /// <summary>Goes on with the barred cells, since all open ones were searched.</summary>
    void GoOnBehindBars()
    {
        foreach ((Grid cell, int before) in _barred)
            if (cell.searchPlace < _first)
                AddStep(cell, before);
        _barred.Clear();
    }

    /// <summary>A step there leads out of the room, hurts, or eats what would heal the hero later.</summary>
    static bool IsShunned(Grid cell) => cell.IsDoorway || cell.IsTrapped || DangerArea.LiesOn(cell) || WastesFood(cell);

    /// <summary>A step there hurts, or somebody or something stands there that may yield.</summary>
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

    /// <summary>Each node of a hunt knows the first step that led to it.</summary>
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

    /// <summary>Takes the way over that parent, if it is shorter.</summary>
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
