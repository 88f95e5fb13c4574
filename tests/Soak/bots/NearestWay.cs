using Engine;

/// <summary>Finds the first step of the shortest way on free cells.</summary>
sealed class NearestWay
{
    readonly Queue<(Grid Cell, Key First)> _open = new();
    readonly HashSet<Grid> _seen = [];

    /// <summary>The four directions, each with its key.</summary>
    public static IReadOnlyList<(Key Key, int X, int Y)> Ways { get; } =
    [(Key.W, 0, 1), (Key.S, 0, -1), (Key.A, -1, 0), (Key.D, 1, 0)];

    /// <param name="isGoal">Never called for the first cell.</param>
    /// <param name="isBarred">Whether to avoid a cell although it is free.</param>
    /// <param name="isFree">For those who don't know the room as it is now.</param>
    public Key? Find(
        Grid from,
        Predicate<Grid> isGoal,
        Predicate<Grid>? isBarred = null,
        Predicate<Grid>? isFree = null
    )
    {
        isFree ??= IsFree;
        _open.Clear();
        _seen.Clear();
        _seen.Add(from);
        foreach ((Key key, int x, int y) in Ways)
            Look(from, x, y, key);
        while (_open.TryDequeue(out var next))
        {
            if (isGoal(next.Cell))
                return next.First;
            foreach ((_, int x, int y) in Ways)
                Look(next.Cell, x, y, next.First);
        }
        return null;

        void Look(Grid cell, int x, int y, Key first)
        {
            if (At(cell, x, y) is { } next && isFree(next) && isBarred?.Invoke(next) != true && _seen.Add(next))
                _open.Enqueue((next, first));
        }
    }

    /// <summary>
    /// The step onto a neighbouring cell that is good enough, and of several the one with the most room around it,
    /// since whoever stands in a corner is caught there; null when there is none.
    /// </summary>
    public static Key? Aside(Grid from, Predicate<Grid> isGoal, Predicate<Grid>? isFree = null)
    {
        isFree ??= IsFree;
        Key? best = null;
        int most = -1;
        foreach ((Key key, int x, int y) in Ways)
            if (
                At(from, x, y) is { } next
                && isFree(next)
                && isGoal(next)
                && RoomAround(next, static _ => true) is var room
                && room > most
            )
                (best, most) = (key, room);
        return best;
    }

    /// <summary>How many free cells are near that one.</summary>
    public static int RoomAround(Grid cell, Predicate<Grid> counts)
    {
        const int Reach = 3;
        int free = 0;
        for (int x = -Reach; x <= Reach; x++)
        for (int y = -Reach; y <= Reach; y++)
            if (At(cell, x, y) is { } near && IsFree(near) && counts(near))
                free++;
        return free;
    }

    /// <summary>A step in a random direction, even against a wall.</summary>
    public static Key Any(Random chance) => Ways[chance.Next(Ways.Count)].Key;

    static bool IsFree(Grid cell) => cell.IsWalkable && !cell.HasMainObject();

    public static Grid? At(Grid cell, int x, int y) => GridRepository.Instance.GetGridAt(cell.x + x, cell.y + y);
}
