using Engine;

/// <summary>Appears on another free cell.</summary>
public sealed class TeleportAction : ActionSO
{
    /// <summary>In cells along the sides.</summary>
    public int minTeleportDistance = 1,
        maxTeleportDistance = 4;

    /// <summary>Near whom it sees, and not near itself.</summary>
    public bool centerAroundEnemy = true;
    public bool pickRandomDestination;

    public override void EnterAction(StateMachine machine)
    {
        (Character owner, AIBlackboard known) = (machine.Owner, machine.blackBoard);
        GridRepository cells = GridRepository.Instance;
        Character? seen = known.nearEenmyCharacter;
        if ((centerAroundEnemy && seen is not null ? seen : owner).ThisGrid is not { } middle)
            return;
        List<Grid> free = GridQuery.GetMatrixGrids(middle, maxTeleportDistance, cell =>
            !cell.HasMainObject()
            && cell.IsWalkable
            && cell != owner.ThisGrid
            && cells.GetManhattanDistance(cell, middle) is var distance
            && distance >= minTeleportDistance
            && distance <= maxTeleportDistance
        );
        if (free.Count == 0)
            return;
        Grid goal = pickRandomDestination
            ? Game.Of<IChance>().Pick(free)
            : free.MinBy(cell => cells.GetManhattanDistance(cell, (seen ?? owner).ThisGrid))!; // There is one.
        if (
            !owner.PerformTeleportAction(
                goal,
                () => machine.SetActionInProgress(true),
                () =>
                {
                    machine.SetWaitTimer(machine.GetMoveDelayTime());
                    machine.SetActionInProgress(false);
                }
            )
        )
            machine.SetActionInProgress(false);
    }
}
