/// <summary>Takes one step to the nearest cell from which one of its attacks can reach its target.</summary>
public sealed class FindBestPositionAction : ActionSO
{
    /// <summary>
    /// How many cells may turn out to be unreachable before it gives up. Behind a wall all of them can be, and each
    /// failed search looks at the whole room.
    /// </summary>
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
        AttackStands.Find(owner, own, aim, known);
        if (known.Stands.Count == 0 || known.Stands.Contains(own))
            return;
        if (Nearest(owner, own, known) is { } next)
            Steps.Move(machine, next);
        // Waits for a while, or it would repeat the vain search in each step.
        else
            machine.SetWaitTimer(Steps.BlockedSeconds);
    }

    /// <summary>The first step on the shortest path to one of the cells in Stands.</summary>
    static Grid? Nearest(Character owner, Grid own, AIBlackboard known)
    {
        Grid? next = null;
        int shortest = int.MaxValue,
            failures = 0;
        while (known.Stands.Count > 0 && failures < MostFailures)
        {
            Grid stand = TakeNearest(known.Stands, own);
            // A path can't be shorter than the distance, so most searches aren't needed.
            if (GridRepository.Instance.GetManhattanDistance(own, stand) + 1 >= shortest)
                break;
            if (!Steps.FindWay(owner, own, stand, known.Path))
                failures++;
            else if (known.Path.Count < shortest)
            {
                next = known.Path[1];
                shortest = known.Path.Count;
            }
        }
        return next;
    }

    /// <summary>Removes and returns the nearest cell; the first one if several are equally near.</summary>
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

    /// <summary>Takes one step towards a target that the enemy doesn't see.</summary>
    /// <param name="isMemory">The goal is only where it last saw its target.</param>
    static void Approach(StateMachine machine, Character owner, AIBlackboard known, Grid? goal, bool isMemory)
    {
        if (
            goal is not null
            && owner.ThisGrid is { } own
            && own != goal
            && Steps.FindWay(owner, own, goal, known.Path)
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
