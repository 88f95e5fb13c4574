/// <summary>Resets the count of its attacks.</summary>
public sealed class ResetAttackAttemptCountAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => machine.Owner.ResetAttackAttemptCount();
}
