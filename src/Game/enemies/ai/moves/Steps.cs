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

    /// <summary>Whoever stays for longer where only one cell leads out doesn't want to leave.</summary>
    const float LongestStaySeconds = 4;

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
    /// Steps back from a hero around whom no cell is free, if another foe is near him: a dash, a call or his own step
    /// may have closed the ring. False when he has a way out, or when there is no room to step back.
    /// </summary>
    public static bool LetOut(StateMachine machine)
    {
        if (
            machine.Owner is not { ThisGrid: { } own } owner
            || GameManager.Instance.ActivePlayer is not { IsDie: false, ThisGrid: { } hero } player
            || owner is EnemyBoss
            || GridRepository.Instance.GetManhattanDistance(own, hero) != 1
            || !IsAnotherNear(player, hero, owner)
            || HasOtherWay(hero, own, outOfRed: false)
        )
            return false;
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (GridRepository.Instance.GetGridInDirection(own, side) is { IsFree: true } back && Move(machine, back))
            {
                machine.blackBoard.possibleAttack = null;
                return true;
            }
        return false;
    }

    /// <summary>
    /// Nobody takes the last free cell beside a hero, or he couldn't leave any blow. Only whoever stays there for long
    /// is fetched by one of them, or he could shoot from there at leisure. Once he stands in the red, the nearest
    /// cells outside of it are kept free: his player has already decided to go to one, and would strike instead. Where
    /// he has to go through the red, that way is kept free, too.
    /// </summary>
    static bool IsWayOut(Grid cell, Character walker) =>
        GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && player != walker
        && !player.ConditionHandler.HasStatus(StatusType.Root)
        && (
            DangerArea.LiesOn(hero) && Enemy.FindRefuges(hero).Contains(cell)
            || GridRepository.Instance.GetManhattanDistance(cell, hero) == 1
                && (
                    DangerArea.LiesOn(hero) && !HasOtherWay(hero, cell, outOfRed: true)
                    || !HasOtherWay(hero, cell, outOfRed: false)
                        && (IsAnotherNear(player, hero, walker) || player.MoveSystem.HasMovedWithin(LongestStaySeconds))
                )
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
        && IsAnotherNear(player, hero, walker)
        && HasRoom(hero, null, walker)
        && !HasRoom(hero, next, walker);

    /// <summary>
    /// Around a hero who stays where he is, only who stands beside him counts: the others wait there for the same cell,
    /// and each would keep the next one from taking it.
    /// </summary>
    static bool IsAnotherNear(Player player, Grid hero, Character walker)
    {
        int near = player.MoveSystem.HasMovedWithin(LongestStaySeconds) ? 2 : 1;
        for (int x = -near; x <= near; x++)
        for (int y = Math.Abs(x) - near; y <= near - Math.Abs(x); y++)
            if (
                GridRepository.Instance.GetGridAt(hero.x + x, hero.y + y)?.GridEntity is Enemy { IsDie: false } foe
                && foe != walker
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
