/// <summary>Moves away from its target, step by step. In a corner it rather comes closer than stand still.</summary>
public sealed class RunAwayFromTargetAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => Step(machine);

    public override void Act(StateMachine machine)
    {
        // While a step is under way the flag is set, so a second one can't start before arrival.
        if (!machine.blackBoard.isActionInProgress)
            Step(machine);
    }

    static void Step(StateMachine machine)
    {
        if (machine is not { Owner: { ThisGrid: { } own } owner, blackBoard.nearEenmyCharacter.ThisGrid: { } feared })
            return;
        GridRepository cells = GridRepository.Instance;
        Grid? best = null;
        var way = Direction.Up;
        // Only a strictly greater distance replaces the best, so the earlier side wins a tie. Its
        // own cell isn't compared: with the target 3 away and the only passable neighbour at 2, it
        // goes there.
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                cells.GetGridInDirection(own, side) is { } next
                && next.IsPassable(owner.MoveSystem.MoveType, owner)
                && (best is null || cells.GetManhattanDistance(next, feared) > cells.GetManhattanDistance(best, feared))
            )
            {
                best = next;
                way = side;
            }
        if (best is null)
        {
            machine.SetWaitTimer(Steps.BlockedSeconds);
            return;
        }
        owner.Direction = way;
        // The wait after arrival starts before the action flag is cleared, as Steps runs this
        // callback first. A refused step gets the short wait instead.
        if (!Steps.Move(machine, best, () => machine.SetWaitTimer(machine.GetMoveDelayTime())))
            machine.SetWaitTimer(Steps.RefusedSeconds);
    }
}
