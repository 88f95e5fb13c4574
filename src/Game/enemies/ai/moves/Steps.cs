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

    /// <summary>A broad blow strikes three cells, so with fewer than this nobody could leave it.</summary>
    const int LeastRoom = 4;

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
        if (IsWayOut(next, machine.Owner) || ClosesPocket(next, machine.Owner))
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
    /// cells outside of it are kept free: his player has already decided to go to one, and would strike instead. Where
    /// none is, he has to go through the red, and that way is kept free.
    /// </summary>
    static bool IsWayOut(Grid cell, Character walker) =>
        GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && player != walker
        && !player.ConditionHandler.HasStatus(StatusType.Root)
        && GridRepository.Instance.GetManhattanDistance(cell, hero) == 1
        && (
            DangerArea.LiesOn(hero) && (!DangerArea.LiesOn(cell) || !HasOtherWay(hero, cell, outOfRed: true))
            || !HasOtherWay(hero, cell, outOfRed: false)
        );

    /// <summary>
    /// Whether that step would leave the hero so little room that a single blow fills it. Whoever is the first to come
    /// so near may do that, or nobody would fight him in a narrow place.
    /// </summary>
    static bool ClosesPocket(Grid next, Character walker) =>
        GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && player != walker
        && walker is not EnemyBoss
        && GridRepository.Instance.GetManhattanDistance(next, hero) < LeastRoom
        && IsAnotherNear(hero, walker)
        && HasRoom(hero, null, walker)
        && !HasRoom(hero, next, walker);

    static bool IsAnotherNear(Grid hero, Character walker)
    {
        foreach (Enemy foe in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (
                foe != walker
                && foe is { IsDie: false, ThisGrid: { } cell }
                && GridRepository.Instance.GetManhattanDistance(cell, hero) <= 2
            )
                return true;
        return false;
    }

    static bool HasRoom(Grid hero, Grid? taken, Character walker)
    {
        List<Grid> reached = [hero];
        for (int next = 0; next < reached.Count && reached.Count < LeastRoom; next++)
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                GridRepository.Instance.GetGridInDirection(reached[next], side) is { } way
                && way != taken
                && (way.IsFree || way.GridEntity == walker)
                && !reached.Contains(way)
            )
                reached.Add(way);
        return reached.Count >= LeastRoom;
    }

    static bool HasOtherWay(Grid hero, Grid taken, bool outOfRed)
    {
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                GridRepository.Instance.GetGridInDirection(hero, side) is { IsFree: true } way
                && way != taken
                && !(outOfRed && DangerArea.LiesOn(way))
            )
                return true;
        return false;
    }
}
