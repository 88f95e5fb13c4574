/// <summary>Slides away from whom it sees while it strikes.</summary>
public abstract class BackstepAttackAction : AttackAction
{
    /// <summary>The blow comes from the cell that the enemy leaves, and not from the one on which it lands.</summary>
    protected abstract bool StrikesFromWhereItStood { get; }

    public override void EnterAction(StateMachine machine)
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

public sealed class AttackThenBackstepAction : BackstepAttackAction
{
    protected override bool StrikesFromWhereItStood => true;
}

public sealed class BackstepThenAttackAction : BackstepAttackAction
{
    protected override bool StrikesFromWhereItStood => false;
}
