/*
 * Collects the cells around a middle on which the owner may appear, picks one and hands it to the
 * owner's teleport. The action flag is set and cleared by the callbacks, and the wait begins when
 * the teleport completes. If there is no middle or no free cell, it ends without a wait.
 */
using Engine;

/// <summary>Teleports to another free cell.</summary>
public sealed class TeleportAction : ActionSO
{
    /// <summary>In steps without diagonals.</summary>
    public int minTeleportDistance = 1,
        maxTeleportDistance = 4;

    /// <summary>Teleports near its target instead of near itself.</summary>
    public bool centerAroundEnemy = true;
    /// <summary>
    /// If false, it takes the free cell nearest to the target it sees, or to itself if it sees
    /// none.
    /// </summary>
    public bool pickRandomDestination;

    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Character? seen = known.nearEenmyCharacter;
        if ((centerAroundEnemy && seen is not null ? seen : owner).ThisGrid is not { } middle)
            return;
        List<Grid> free = FreeCells(owner, middle, minTeleportDistance, maxTeleportDistance);
        if (free.Count == 0)
            return;
        // Measured from the target even if the middle is the owner: with the target 6 away in a
        // straight line and a maximum of 4, a free cell 2 away from the target wins.
        Grid? near = (seen ?? owner).ThisGrid;
        Grid goal = pickRandomDestination
            ? Game.Of<IChance>().Pick(free)
            : free.MinBy(cell => GridRepository.Instance.GetManhattanDistance(cell, near))!; // The list isn't empty.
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

    /// <param name="nearest">In steps without diagonals, like the other.</param>
    internal static List<Grid> FreeCells(Character owner, Grid middle, int nearest, int farthest) =>
        GridQuery.GetMatrixGrids(middle, farthest, cell =>
            Steps.MayAppear(owner, cell)
            && GridRepository.Instance.GetManhattanDistance(cell, middle) is var distance
            && distance >= nearest
            && distance <= farthest
        );
}
