/// <summary>
/// Finds the whole way from one cell to another, for <see cref="AStarPathfinder"/>. It uses the same memory again each
/// time.
/// </summary>
sealed class AStarSearch(GridRepository cells)
{
    /// <summary>A cell that the search has reached.</summary>
    struct Node
    {
        public Grid Grid;

        /// <summary>The node before it on its way; -1 for the start.</summary>
        public int Parent;

        /// <summary>G counts the steps from the start, H the fewest that may be left to the goal.</summary>
        public int G,
            H;
        public bool IsClosed,
            IsBlocked;
    }

    readonly PriorityQueue<int> _open = new();
    Node[] _nodes = new Node[256];
    int _count;

    /// <summary>The <see cref="Grid.searchPlace"/> of the first node.</summary>
    long _first;

    public bool Find(Grid start, Grid goal, MovementType moveType, Character actor, int maxIterations, List<Grid> path)
    {
        // The caller may have remembered cells of another world than the active one.
        if (cells.GetGridAt(start.pos) is not { } from || cells.GetGridAt(goal.pos) is not { } to)
            return false;
        _open.Clear();
        _count = 0;
        _first = cells.NextSearchPlace;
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

    void Add(Grid grid, int parent, int g, Grid goal, bool isBlocked)
    {
        int h = grid.StepsTo(goal);
        if (!isBlocked)
            _open.Enqueue(_count, g + h);
        if (_count == _nodes.Length)
            Array.Resize(ref _nodes, _count * 2);
        _nodes[_count++] = new()
        {
            Grid = grid,
            Parent = parent,
            G = g,
            H = h,
            IsBlocked = isBlocked,
        };
        grid.searchPlace = cells.NextSearchPlace++;
    }

    /// <summary>Lets the way to a known node lead over that parent, if this makes it shorter.</summary>
    void Shorten(int node, int parent, int g)
    {
        ref Node known = ref _nodes[node];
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
}
