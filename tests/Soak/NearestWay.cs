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
    public Key? Find(Grid from, Predicate<Grid> isGoal, Predicate<Grid>? isBarred = null)
    {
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
            if (
                At(cell, x, y) is { IsWalkable: true } next
                && !next.HasMainObject()
                && isBarred?.Invoke(next) != true
                && _seen.Add(next)
            )
                _open.Enqueue((next, first));
        }
    }

    /// <summary>A step in a random direction, even against a wall.</summary>
    public static Key Any(Random chance) => Ways[chance.Next(Ways.Count)].Key;

    public static Grid? At(Grid cell, int x, int y) => GridRepository.Instance.GetGridAt(cell.x + x, cell.y + y);
}
