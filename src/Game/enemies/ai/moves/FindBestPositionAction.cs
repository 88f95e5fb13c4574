/// <summary>One step to the nearest cell from which one of the enemy's attacks reaches whom it sees.</summary>
public sealed class FindBestPositionAction : ActionSO
{
    /// <summary>Behind a wall all of them can be out of reach, and each search then looks at the whole room.</summary>
    const int MostFailures = 4;

    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        if (known.nearEenmyCharacter is not { } target)
        {
            if (known.GetValidAggroTarget()?.ThisGrid is { } felt)
                Approach(machine, owner, known, felt, isMemory: false);
            else
                Approach(machine, owner, known, known.lastSeenEnemyGrid, isMemory: true);
            return;
        }
        if (owner.ThisGrid is not { } own || target.ThisGrid is not { } aim)
            return;
        FindStands(owner, own, aim, known);
        if (known.Stands.Count == 0 || known.Stands.Contains(own))
            return;
        if (Nearest(owner, own, known) is { } next)
            Steps.Move(machine, next);
        // The enemy waits a while, or it would search in vain in each step.
        else
            machine.SetWaitTimer(Steps.BlockedSeconds);
    }

    /// <summary>The first step of the shortest way to one of the cells that were found.</summary>
    static Grid? Nearest(Character owner, Grid own, AIBlackboard known)
    {
        Grid? next = null;
        int shortest = int.MaxValue,
            failures = 0;
        while (known.Stands.Count > 0 && failures < MostFailures)
        {
            Grid stand = TakeNearest(known.Stands, own);
            // No way is shorter than the cells between, so most searches are never made.
            if (GridRepository.Instance.GetManhattanDistance(own, stand) + 1 >= shortest)
                break;
            if (!Steps.FindWay(owner, stand, known.Path))
                failures++;
            else if (known.Path.Count < shortest)
            {
                next = known.Path[1];
                shortest = known.Path.Count;
            }
        }
        return next;
    }

    /// <summary>Of equally near ones the first.</summary>
    static Grid TakeNearest(List<Grid> stands, Grid own)
    {
        GridRepository cells = GridRepository.Instance;
        int nearest = 0;
        for (int i = 1; i < stands.Count; i++)
            if (cells.GetManhattanDistance(own, stands[i]) < cells.GetManhattanDistance(own, stands[nearest]))
                nearest = i;
        Grid taken = stands[nearest];
        stands.RemoveAt(nearest);
        return taken;
    }

    static void FindStands(Character owner, Grid own, Grid aim, AIBlackboard known)
    {
        AttackSystem attacks = owner.AttackSystem;
        known.Stands.Clear();
        GridRepository cells = GridRepository.Instance;
        attacks.GetAvailableActionAttacks(known.Ready);
        foreach (AttackData attack in known.Ready)
        {
            if (attacks.IsExcludedFromPossibleAttack(attack))
                continue;
            if (FullMapAttackRange.IsIncluded(attack.attackRanges) && FullMapAttackRange.ContainsTarget(owner, aim))
            {
                known.Stands.Clear();
                known.Stands.Add(own);
                return;
            }
            foreach (RangeModule range in attack.attackRanges)
                AddStands(range);
        }

        void AddStands(RangeModule range)
        {
            if (range.type == RangeType.FullColumn)
                for (int y = 0; y < cells.mapGridSize.y; y++)
                    Add(range, aim.x, y);
            else if (range.type == RangeType.FullRow)
                for (int x = 0; x < cells.mapGridSize.x; x++)
                    Add(range, x, aim.y);
            else
            {
                int radius = AttackRange.SearchRadius(range);
                for (int x = aim.x - radius; x <= aim.x + radius; x++)
                for (int y = aim.y - radius; y <= aim.y + radius; y++)
                    if ((x, y) != (aim.x, aim.y))
                        Add(range, x, y);
            }
        }

        void Add(RangeModule range, int x, int y)
        {
            if (
                cells.GetGridAt(x, y) is { } stand
                && AttackRange.Reaches(range, stand, aim, overGaps: true)
                && stand.IsPassable(owner.MoveSystem.MoveType, owner)
                && !known.Stands.Contains(stand)
            )
                known.Stands.Add(stand);
        }
    }

    static void Approach(StateMachine machine, Character owner, AIBlackboard known, Grid? goal, bool isMemory)
    {
        if (
            goal is not null
            && owner.ThisGrid != goal
            && Steps.FindWay(owner, goal, known.Path)
            && known.Path[1].IsOccupiable(owner)
        )
        {
            Steps.Go(machine, known.Path[1], Steps.SearchingFactor, isMemory ? goal : null);
            return;
        }
        if (isMemory)
            known.ClearLastSeenEnemy();
        if (goal is not null)
            machine.SetWaitTimer(Steps.BlockedSeconds);
    }
}
