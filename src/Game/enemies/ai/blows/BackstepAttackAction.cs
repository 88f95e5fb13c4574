/// <summary>Slides away from whom it sees while it strikes.</summary>
public abstract class BackstepAttackAction : AttackAction
{
    /// <summary>Or else from where it lands.</summary>
    protected abstract bool StrikesFromWhereItStood { get; }

    public override void EnterAction(StateMachine machine)
    {
        if (
            Begin(machine) is not { } attack
            || machine.Owner is not { } owner
            || machine.aiStats is not { } stats
            || !owner.PerformAttackWithBackstepAction(
                attack,
                Character.GetOppositeDirection(owner.Direction),
                Math.Max(0, stats.backstepCount),
                Math.Max(0, stats.backstepDuration),
                Math.Max(0, stats.backstepStartDelay),
                StrikesFromWhereItStood,
                onComplete: () =>
                {
                    owner.LookAtCharacter(machine.blackBoard?.nearEenmyCharacter);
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
