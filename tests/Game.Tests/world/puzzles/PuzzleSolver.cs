/// <summary>
/// Finds the shortest way through a puzzle as it is now, as one letter (U, D, L or R) for each press. It knows what the
/// hero's steps, blows and slides do to the room, but not that they take time.
/// </summary>
sealed class PuzzleSolver
{
    const string Letters = "UDLR"; // In the order of Grid.Sides.
    const int None = -1,
        BitsOfCell = 8;

    /// <summary>All that the hero could walk to if nothing were slippery and no box in his way.</summary>
    readonly List<Grid> _cells;

    /// <summary>For each of these and each letter, the number of the cell beside it.</summary>
    readonly int[][] _beside;

    /// <param name="start">Where the hero stands.</param>
    public PuzzleSolver(Grid start)
    {
        _cells = [start];
        for (int i = 0; i < _cells.Count; i++)
            _cells.AddRange(WaysFrom(_cells[i]).OfType<Grid>().Except(_cells).ToArray());
        _beside = [.. _cells.Select(cell => WaysFrom(cell).Select(next => _cells.IndexOf(next!)).ToArray())];
    }

    /// <summary>The cells of an ice puzzle from which nobody ever gets to its goal.</summary>
    public IEnumerable<Grid> Traps => _cells.Where((_, cell) => FindSlides(cell) is null);

    /// <summary>Null when there is no way.</summary>
    public string? FindSlides(int from = 0) =>
        Search(
            [from],
            state => Has<IcePuzzleGoal>(state[0]),
            (state, way) =>
            {
                int cell = state[0];
                while (_beside[cell][way] is not None and var next)
                {
                    cell = next;
                    if (!Has<IceTrap>(cell))
                        break;
                }
                return [cell];
            }
        );

    /// <summary>Null when there is no way.</summary>
    public string? FindPushes()
    {
        int[] all = [.. Enumerable.Range(0, _cells.Count)];
        int[] pads = [.. all.Where(Has<SokobanGoal>)];
        return Search(
            [0, .. all.Where(cell => _cells[cell].GridEntity is SokobanBox)],
            state => state[1..].SequenceEqual(pads),
            (state, way) =>
            {
                int ahead = _beside[state[0]][way];
                if (ahead == None)
                    return state;
                int box = Array.IndexOf(state, ahead, 1);
                if (box < 0)
                    return [ahead, .. state[1..]];
                int behind = _beside[ahead][way];
                if (behind == None || Array.IndexOf(state, behind, 1) > 0)
                    return state;
                int[] boxes = state[1..];
                boxes[box - 1] = behind;
                return [state[0], .. boxes.Order()];
            }
        );
    }

    bool Has<T>(int cell) => _cells[cell].GridCovers.Any(static cover => cover is T);

    static IEnumerable<Grid?> WaysFrom(Grid cell) =>
        Grid.Sides.Select(side =>
            GridRepository.Instance.GetGridAt(cell.pos + side) is { IsWalkable: true } next
            && next.GridEntity is null or SokobanBox or Player
            && cell.GridCovers.Concat(next.GridCovers).All(cover => cover.AllowsMove(cell, next))
                ? next
                : null
        );

    /// <summary>Goes through all that can come of it, the nearest first.</summary>
    /// <param name="start">The hero's cell, then those of the boxes in their order.</param>
    static string? Search(int[] start, Predicate<int[]> isSolved, Func<int[], int, int[]> press)
    {
        var known = new HashSet<long> { Pack(start) };
        var open = new Queue<(int[] State, string Way)>([(start, "")]);
        while (open.TryDequeue(out (int[] State, string Way) now))
        {
            if (isSolved(now.State))
                return now.Way;
            for (int way = 0; way < Letters.Length; way++)
                if (press(now.State, way) is var next && known.Add(Pack(next)))
                    open.Enqueue((next, now.Way + Letters[way]));
        }
        return null;
    }

    static long Pack(int[] state) => state.Aggregate(0L, (packed, cell) => packed << BitsOfCell | (long)cell);
}
