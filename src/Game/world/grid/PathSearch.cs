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

    /// <summary>When a hunt enters a cell.</summary>
    enum Entry
    {
        Closed,
        Open,

        /// <summary>Harmless now, but better avoided: only if the way around takes too long.</summary>
        AfterDetour,

        /// <summary>
        /// Something is about to land there, or a foe stands there. In a fight the hero stops before it rather than
        /// walk far around.
        /// </summary>
        BeforeFight,

        /// <summary>Only if there is no other way at all.</summary>
        LastResort,
    }

    /// <summary>
    /// How many more steps a hunt takes to get around a harmless trap or one of the hero's own mines.
    /// </summary>
    const int LongestDetour = 8;

    /// <summary>
    /// In a fight nobody expects the hero to take a long way, past other foes. So he takes two more steps around red
    /// cells or foes, as around a single one, but not four: each way around is longer by an even number.
    /// </summary>
    const int LongestWayAroundFight = 3;

    // Cells that a hunt has put off, with the node from which it would enter them.
    readonly Queue<(Grid Cell, int From)> _afterDetour = new(),
        _beforeFight = new();
    readonly List<(Grid Cell, int From)> _lastResorts = [];

    /// <summary>
    /// Foes beside the cell that is being searched. Red cells come before them, since those can be crossed.
    /// </summary>
    readonly List<Grid> _foesBeside = [];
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
    /// <param name="isFighting">
    /// The way may lead through red cells and foes if the one around them is long. The caller stops before them.
    /// </param>
    public Grid? FindHunt(
        Grid start,
        Grid at,
        GridEntity? quarry,
        Vector2Int heading,
        bool isCareful = false,
        Grid? shunned = null,
        bool seesPast = false,
        bool isFighting = false
    )
    {
        _count = 0;
        _first = cells.NextSearchPlace;
        _afterDetour.Clear();
        _beforeFight.Clear();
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
                switch (EntryOf(cell, isCareful, seesPast, isFighting))
                {
                    // Out of the red he steps aside first, and waits there. Else he crosses it.
                    case Entry.BeforeFight when i == 0 && quarry is not null && Red.LiesOn(from):
                        _lastResorts.Add((cell, i));
                        break;
                    // Once he has waited, the hero crosses all of the red at once. A crowd counts as one foe.
                    case Entry.BeforeFight when i == 0 || !Red.LiesOn(from) && !IsHeldByFoe(from):
                        if (IsHeldByFoe(cell))
                            _foesBeside.Add(cell);
                        else
                            _beforeFight.Enqueue((cell, i));
                        break;
                    case Entry.Open or Entry.BeforeFight:
                        open++;
                        // Cells nearer to the quarry come first, and of equally near ones the cell straight ahead,
                        // unless another foe waits beside it.
                        int rank = cell.StepsTo(at) * 4 - (side.x * heading.x + side.y * heading.y);
                        Insert(next[..open], cell, isFighting && IsBesideFoe(cell, quarry) ? rank + 2 : rank);
                        break;
                    case Entry.AfterDetour:
                        _afterDetour.Enqueue((cell, i));
                        break;
                    case Entry.LastResort:
                        _lastResorts.Add((cell, i));
                        break;
                }
            }
            foreach (Grid cell in _foesBeside)
                _beforeFight.Enqueue((cell, i));
            _foesBeside.Clear();
            foreach ((Grid cell, _) in next[..open])
                AddStep(cell, i);
            EndDetours(_beforeFight, LongestWayAroundFight, i);
            EndDetours(_afterDetour, LongestDetour, i);
            if (i == _count - 1)
                TakeLastResorts(i);
        }
        return null;
    }

    /// <summary>Why the hero walks around that cell, if he does.</summary>
    public static Shunned WhyShunned(Grid cell) =>
        // First, since a hero whom the player steers there also stops before it.
        WastesFood(cell) ? Shunned.AsFood
        : cell.IsDoorway ? Shunned.AsWayOut
        : cell.IsTrapped ? Shunned.AsTrap
        : CallsWave(cell) ? Shunned.AsCall
        : Shunned.No;

    /// <summary>A hero who steps there now eats food that he doesn't need yet.</summary>
    static bool WastesFood(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is ItemEntity food && ConsumableItem.IsWasted(food.thisItemData))
                return true;
        return false;
    }

    static bool CallsWave(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is WaveModePlatform { CanActivate: true })
                return true;
        return false;
    }

    /// <param name="spared">This one doesn't count.</param>
    static bool IsBesideFoe(Grid cell, GridEntity? spared)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side)?.GridEntity is Enemy { IsDie: false } foe
                && foe != spared
            )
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
    void EndDetours(Queue<(Grid Cell, int From)> putOff, int longest, int at)
    {
        while (
            putOff.TryPeek(out (Grid Cell, int From) next)
            && (at == _count - 1 || _nodes[at].G >= _nodes[next.From].G + longest)
        )
        {
            putOff.Dequeue();
            if (next.Cell.searchPlace < _first)
                AddStep(next.Cell, next.From, longest);
        }
    }

    /// <summary>Called when all other cells were searched. The way around a foe still comes first.</summary>
    void TakeLastResorts(int at)
    {
        foreach ((Grid cell, int before) in _lastResorts)
            if (IsHeldByFoe(cell))
                _beforeFight.Enqueue((cell, before));
            else if (cell.searchPlace < _first)
                AddStep(cell, before);
        _lastResorts.Clear();
        EndDetours(_beforeFight, LongestWayAroundFight, at);
    }

    static Entry EntryOf(Grid cell, bool isCareful, bool seesPast, bool isFighting)
    {
        bool isRed = isCareful && Red.LiesOn(cell);
        if (cell.IsFree && !(isCareful && WhyShunned(cell) != Shunned.No) && (!isRed || isFighting))
            return isRed ? Entry.BeforeFight
                : isCareful && (cell.HasTrap || MinefieldMine.IsWastedOn(cell)) ? Entry.AfterDetour
                : Entry.Open;
        if (isFighting && IsHeldByFoe(cell))
            return Entry.BeforeFight;
        return seesPast && IsBarred(cell) ? Entry.LastResort : Entry.Closed;
    }

    static bool IsHeldByFoe(Grid cell) =>
        cell is { IsWalkable: true, IsDoorway: false }
        && (cell.GridEntity ?? cell.ReservedBy) is Enemy { IsDie: false };

    /// <summary>A step there hurts, or somebody stands there who may leave, or something that can be broken.</summary>
    static bool IsBarred(Grid cell) =>
        cell is { IsWalkable: true, IsDoorway: false }
        && (
            cell.IsFree
            // A box to push never breaks, and one push too many may spoil its puzzle.
            || cell.GridEntity is GridFeature { IsBreakable: true } and not SokobanBox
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
