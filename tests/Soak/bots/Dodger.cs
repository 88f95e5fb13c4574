using Engine;

/// <summary>
/// Only dodges. It leaves red cells, and doesn't step on traps. While it is safe, it goes to where there is most room
/// to flee.
/// </summary>
sealed class Dodger(GameDriver driver, WarningWatch watch)
{
    // An ordinary player's, who neither waits for the red nor knows it by heart.
    const double ReactionSeconds = GameDriver.HandSeconds,
        TapSeconds = 0.09;

    readonly Queue<(Grid Cell, Key First, int Steps)> _next = new();
    readonly HashSet<Grid> _seen = [];
    Grid? _open;
    Key? _held;
    double _until;

    double Now => driver.Game.Clock.RealTime;

    public void Step()
    {
        if (Now < _until)
            return;
        if (_held is { } key)
        {
            driver.KeyUp(key);
            _held = null;
            return;
        }
        if (
            GameManager.Instance.ActivePlayer
            is not { IsDie: false, CurrentState: CharacterState.Idle, ThisGrid: { } cell }
        )
            return;
        _open ??= FindOpen(cell);
        if (Choose(cell) is not { } way)
            return;
        driver.KeyDown(way);
        _held = way;
        _until = Now + TapSeconds;
    }

    /// <summary>The key of its next step; null when it should stay.</summary>
    Key? Choose(Grid cell)
    {
        if (IsSeen(cell))
            return Search(cell, at => !IsDangerous(at));
        // It stays where there is most room, and also where it hasn't noticed the danger yet.
        if (cell == _open || IsDangerous(cell))
            return null;
        return Search(cell, at => at == _open, mayPassDanger: false);
    }

    /// <summary>Whether the cell has been dangerous for long enough to be noticed.</summary>
    bool IsSeen(Grid cell) =>
        cell.GridCovers.Any(cover => cover is Trap { IsAlive: true })
        || watch.DangerOf(cell.x, cell.y) > ReactionSeconds;

    bool IsDangerous(Grid cell) =>
        watch.DangerOf(cell.x, cell.y) is not null || cell.GridCovers.Any(cover => cover is Trap { IsAlive: true });

    /// <summary>
    /// Whether the cell hurts everybody who steps on it. Spikes and falling stones give a warning first.
    /// </summary>
    static bool IsTrap(Grid cell) =>
        cell.GridCovers.Any(cover => cover is Trap { IsAlive: true } and not (TrapSpike or TrapFallingStone));

    /// <summary>The reachable cell with the most room around it.</summary>
    Grid FindOpen(Grid from)
    {
        Search(from, _ => false);
        return _seen.MaxBy(RoomAround);
    }

    /// <summary>
    /// The first step towards the nearest goal. Of several equally near ones it takes the one with the most room around
    /// it, because in a corner it would be caught.
    /// </summary>
    Key? Search(Grid from, Predicate<Grid> isGoal, bool mayPassDanger = true)
    {
        _next.Clear();
        _seen.Clear();
        _seen.Add(from);
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            Enter(from, x, y, key, 1);
        Key? best = null;
        int steps = int.MaxValue,
            most = -1;
        while (_next.TryDequeue(out var next) && next.Steps <= steps)
        {
            if (isGoal(next.Cell) && RoomAround(next.Cell) is var space && space > most)
            {
                best = next.First;
                steps = next.Steps;
                most = space;
            }
            foreach ((_, int x, int y) in NearestWay.Ways)
                Enter(next.Cell, x, y, next.First, next.Steps + 1);
        }
        return best;

        void Enter(Grid cell, int x, int y, Key first, int steps)
        {
            if (
                NearestWay.At(cell, x, y) is { IsWalkable: true } next
                && !next.HasMainObject()
                && !IsTrap(next)
                && (mayPassDanger || !IsDangerous(next))
                && _seen.Add(next)
            )
                _next.Enqueue((next, first, steps));
        }
    }

    static int RoomAround(Grid cell) => NearestWay.RoomAround(cell, static near => !IsTrap(near));
}
