using System.Collections;
using Engine;

/// <summary>
/// Vanishes and lands on the very cell on which its target stood. Anybody who still stands there is pushed away.
/// </summary>
public sealed class TeleportStampThenAttackAction : AttackAction
{
    /// <summary>How long vanishing takes for figures that have no animation for it.</summary>
    public float teleportStartFallbackSeconds = 0.4f;

    public override void EnterAction(StateMachine machine)
    {
        if (machine.blackBoard.nearEenmyCharacter?.ThisGrid is { } stamped && Begin(machine) is { } attack)
            machine.RunAction(Co_Stamp(machine, machine.Enemy, attack, stamped));
        else
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Stamp(StateMachine machine, Enemy owner, AttackData attack, Grid stamped)
    {
        bool isOnItsWay = false;
        try
        {
            yield return TeleportAttackAction.Co_Vanish(owner, teleportStartFallbackSeconds);
            owner.Vanish();
            isOnItsWay = owner.PerformAttackFrom(
                stamped,
                attack,
                onAttackStart: null,
                onAttackComplete: () =>
                {
                    owner.ComeBack(stamped);
                    Rest(machine);
                },
                onAttackTiming: () =>
                {
                    PushAway(stamped, owner);
                    owner.ComeBack(stamped);
                }
            );
        }
        finally
        {
            if (!isOnItsWay)
                owner.ComeBack();
            TeleportAttackAction.Show(owner);
        }
        if (!isOnItsWay)
            machine.SetActionInProgress(false);
    }

    /// <summary>Pushes him one cell away, or two if no nearer cell is free.</summary>
    static void PushAway(Grid stamped, Character by)
    {
        if (stamped.GridEntity is not Character { IsDie: false, MoveSystem: var mover } pushed || pushed == by)
            return;
        for (int distance = 1; distance <= 2; distance++)
        {
            // The size includes the middle, so it is larger by one.
            List<Grid> free = GridQuery.GetMatrixGrids(stamped, distance + 1, cell =>
                GridRepository.Instance.GetManhattanDistance(cell, stamped) == distance
                && cell.IsWalkable
                && !cell.HasMainObject()
                && (cell.ReservedBy is not { } holder || holder == pushed)
            );
            if (free.Count == 0)
                continue;
            mover.MakeRoomFor(by, stamped, Game.Of<IChance>().Pick(free));
            return;
        }
    }
}
