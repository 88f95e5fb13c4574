/// <summary>What all ways of walking share: the way, and the rest after some steps.</summary>
static class Steps
{
    /// <summary>How long it rests before it looks for another way.</summary>
    public const float BlockedSeconds = 0.5f;

    /// <summary>How long it rests after a step that it couldn't begin.</summary>
    public const float RefusedSeconds = 0.2f;

    /// <summary>Whoever only remembers where to go rests longer.</summary>
    public const float SearchingFactor = 1.5f;

    const int LongestSearch = 1000;

    public static bool FindWay(Character owner, Grid goal, List<Grid> path) =>
        owner.ThisGrid is { } start
        && AStarPathfinder.FindPath(start, goal, owner.MoveSystem.MoveType, owner, LongestSearch, path);

    /// <summary>One step, which counts towards the next rest.</summary>
    /// <param name="remembered">Where it has seen somebody: once it is there, it forgets him.</param>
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

    /// <summary>While it is on its way it doesn't decide.</summary>
    public static bool Move(StateMachine machine, Grid next, Action? arrived = null) =>
        machine.Owner.PerformMoveAction(
            next,
            () => machine.SetActionInProgress(true),
            () =>
            {
                arrived?.Invoke();
                machine.SetActionInProgress(false);
            }
        );
}
