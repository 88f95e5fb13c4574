/// <summary>Slides away from its target while it attacks.</summary>
public abstract class BackstepAttackAction : AttackAction
{
    /// <summary>The attack starts at the cell that the enemy leaves, not at the one where it stops.</summary>
    protected abstract bool StrikesFromWhereItStood { get; }

    protected override void Strike(StateMachine machine)
    {
        Character owner = machine.Owner;
        AiStats rhythm = machine.aiStats;
        if (
            Begin(machine) is not { } attack
            || !owner.PerformAttackWithBackstepAction(
                attack,
                Character.GetOppositeDirection(owner.Direction),
                rhythm.backstepCount,
                rhythm.backstepDuration,
                rhythm.backstepStartDelay,
                StrikesFromWhereItStood,
                onComplete: () =>
                {
                    owner.LookAtCharacter(machine.blackBoard.nearEenmyCharacter);
                    Rest(machine);
                }
            )
        )
            machine.SetActionInProgress(false);
    }
}
