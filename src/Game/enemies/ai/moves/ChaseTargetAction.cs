/// <summary>Takes one step towards its target, until it stands next to it.</summary>
public sealed class ChaseTargetAction : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Grid? goal = known.ResolveChaseEndGrid(out AIBlackboard.ChaseTargetKind kind);
        bool isMemory = kind == AIBlackboard.ChaseTargetKind.LastSeen;
        if (owner.ThisGrid is not { } start || goal is null)
        {
            GiveUp(0);
            return;
        }
        bool hasWay = !(isMemory && start == goal) && Steps.FindWay(owner, start, goal, known.Path);
        // A path includes both ends, so it has two cells when the enemy stands next to its target.
        if (hasWay && !isMemory && known.Path.Count <= 2)
            return;
        bool isBlocked = kind != AIBlackboard.ChaseTargetKind.Sight && hasWay && !known.Path[1].IsOccupiable(owner);
        if (!hasWay || isBlocked)
            GiveUp(Steps.BlockedSeconds);
        else
            Steps.Go(machine, known.Path[1], isMemory ? Steps.SearchingFactor : 1, isMemory ? goal : null);

        void GiveUp(float seconds)
        {
            if (isMemory)
                known.ClearLastSeenEnemy();
            if (seconds > 0)
                machine.SetWaitTimer(seconds);
        }
    }
}
