/// <summary>
/// What all actions that walk have in common: finding a path, taking a step, and the rest after some steps.
/// </summary>
static class Steps
{
    /// <summary>How long an enemy waits before it looks for another path.</summary>
    public const float BlockedSeconds = 0.5f;

    /// <summary>How long an enemy waits after a step that it couldn't take.</summary>
    public const float RefusedSeconds = 0.2f;

    /// <summary>Enemies that only remember where their target was rest longer, by this factor.</summary>
    public const float SearchingFactor = 1.5f;

    const int LongestSearch = 1000;

    /// <param name="start">The cell on which it stands.</param>
    public static bool FindWay(Character owner, Grid start, Grid goal, List<Grid> path) =>
        AStarPathfinder.FindPath(start, goal, owner.MoveSystem.MoveType, owner, LongestSearch, path);

    /// <summary>Takes one step, which counts towards the next rest.</summary>
    /// <param name="remembered">Where it last saw its target. It forgets about that once it has arrived.</param>
    public static void Go(StateMachine machine, Grid next, float restFactor, Grid? remembered)
    {
        if (MayTake(machine, next))
            Take(machine, next, CountStep(machine, restFactor, remembered));
    }

    /// <summary>
    /// Takes one step, unless that would close a hero's way out. The enemy makes no decisions until it has arrived.
    /// </summary>
    public static bool Move(StateMachine machine, Grid next, Action? arrived = null) =>
        MayTake(machine, next) && Take(machine, next, arrived);

    /// <summary>Whether an enemy may teleport there. It leaves a hero his way out, as one that walks does.</summary>
    public static bool MayAppear(Character owner, Grid cell) =>
        cell.IsWalkable && !cell.HasMainObject() && !WayOut.IsClosedByStep(owner, cell);

    /// <summary>
    /// All cells to which it could walk if nobody stood in its way. Whoever teleports stays within them, or it would be
    /// behind a cracked wall, where a hero without a pickaxe never gets to it.
    /// </summary>
    public static HashSet<Grid> CellsWithin(Character owner)
    {
        HashSet<Grid> cells = owner.ThisGrid is { } start ? [start] : [];
        for (var next = new Queue<Grid>(cells); next.TryDequeue(out Grid? cell); )
            foreach (Vector2Int side in Grid.Sides)
                if (
                    GridRepository.Instance.GetGridAt(cell.pos + side) is { } beside
                    && (beside.GridEntity is Character || beside.IsPassable(owner.MoveSystem.MoveType, owner))
                    && cells.Add(beside)
                )
                    next.Enqueue(beside);
        return cells;
    }

    /// <summary>
    /// Steps back from a hero whom it surrounds together with others. False when he has a way out, or when there is no
    /// room to step back.
    /// </summary>
    public static bool LetOut(StateMachine machine)
    {
        if (!WayOut.IsClosedAround(machine.Owner))
            return false;
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                GridRepository.Instance.GetGridInDirection(machine.Owner.ThisGrid, side) is { IsFree: true } back
                && Move(machine, back)
            )
            {
                machine.blackBoard.possibleAttack = null;
                return true;
            }
        return false;
    }

    /// <summary>Asked apart from the step, since many who stand around a hero are refused, again and again.</summary>
    static bool MayTake(StateMachine machine, Grid next)
    {
        if (!WayOut.IsClosedByStep(machine.Owner, next))
            return true;
        machine.SetWaitTimer(RefusedSeconds);
        return false;
    }

    static bool Take(StateMachine machine, Grid next, Action? arrived) =>
        machine.Owner.PerformMoveAction(
            next,
            () => machine.SetActionInProgress(true),
            () =>
            {
                arrived?.Invoke();
                machine.SetActionInProgress(false);
            }
        );

    static Action CountStep(StateMachine machine, float restFactor, Grid? remembered) =>
        () =>
        {
            AIBlackboard known = machine.blackBoard;
            if (--known.remainMoveCount <= 0)
            {
                known.remainMoveCount = machine.aiStats.moveCount;
                machine.SetWaitTimer(machine.GetMoveDelayTime() * restFactor);
            }
            if (remembered is not null && machine.Owner.ThisGrid == remembered)
                known.ClearLastSeenEnemy();
        };
}
