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
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Move(machine, next, () =>
        {
            if (--known.remainMoveCount <= 0)
            {
                known.remainMoveCount = machine.aiStats.moveCount;
                machine.SetWaitTimer(machine.GetMoveDelayTime() * restFactor);
            }
            if (remembered is not null && owner.ThisGrid == remembered)
                known.ClearLastSeenEnemy();
        });
    }

    /// <summary>
    /// Takes one step, unless that would close a hero's way out. The enemy makes no decisions until it has arrived.
    /// </summary>
    public static bool Move(StateMachine machine, Grid next, Action? arrived = null)
    {
        if (IsWayOut(next, machine.Owner))
        {
            machine.SetWaitTimer(RefusedSeconds);
            return false;
        }
        return machine.Owner.PerformMoveAction(
            next,
            () => machine.SetActionInProgress(true),
            () =>
            {
                arrived?.Invoke();
                machine.SetActionInProgress(false);
            }
        );
    }

    /// <summary>
    /// Nobody takes the last free cell beside a hero, or he couldn't leave any blow. Once he stands in the red, all
    /// cells outside of it are kept free: his player has already decided to go to one, and would strike instead.
    /// </summary>
    static bool IsWayOut(Grid cell, Character walker) =>
        GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && player != walker
        && !player.ConditionHandler.HasStatus(StatusType.Root)
        && GridRepository.Instance.GetManhattanDistance(cell, hero) == 1
        && (DangerArea.LiesOn(hero) && !DangerArea.LiesOn(cell) || !HasOtherWay(hero, cell));

    static bool HasOtherWay(Grid hero, Grid taken)
    {
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (GridRepository.Instance.GetGridInDirection(hero, side) is { IsFree: true } way && way != taken)
                return true;
        return false;
    }
}
