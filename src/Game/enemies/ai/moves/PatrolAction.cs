/*
 * Adds up clock time and, once the sum exceeds patrolActionTime, tries one of four random
 * directions. A missing or impassable cell uses up the turn, because the timer is already back at
 * zero.
 */
using Engine;

/// <summary>Takes a step in a random direction now and then.</summary>
public sealed class PatrolAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => machine.TimerOf(ActionTimer.PatrolAction) = 0;

    public override void Act(StateMachine machine)
    {
        // By reference, so the addition and the reset below change the machine's own timer.
        ref float passed = ref machine.TimerOf(ActionTimer.PatrolAction);
        passed += machine.Clock.Delta;
        if (passed <= machine.aiStats.patrolActionTime)
            return;
        passed = 0;
        if (machine.Owner is not { ThisGrid: { } from } owner)
            return;
        Grid? next = GridRepository.Instance.GetGridInDirection(from, (Direction)Game.Of<IChance>().Next(0, 4));
        if (next?.CheckTileState(owner.MoveSystem.MoveType).Result == TileCheckResult.Passable)
            Steps.Move(machine, next);
    }
}
