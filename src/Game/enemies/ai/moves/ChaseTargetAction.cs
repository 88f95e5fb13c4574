/// <summary>One step towards whom the enemy is after, until it stands beside him.</summary>
public sealed class ChaseTargetAction : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Grid? goal = known.ResolveChaseEndGrid(out AIBlackboard.ChaseTargetKind kind);
        bool isMemory = kind == AIBlackboard.ChaseTargetKind.LastSeen;
        if (owner.ThisGrid is not { } start || goal is null)
            GiveUp(0);
        else if (isMemory && start == goal || !Steps.FindWay(owner, goal, known.Path))
            GiveUp(Steps.BlockedSeconds);
        // With both ends in it, the way of somebody who stands beside him has two cells.
        else if (!isMemory && known.Path.Count <= 2)
            return;
        else if (kind != AIBlackboard.ChaseTargetKind.Sight && !known.Path[1].IsOccupiable(owner))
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
