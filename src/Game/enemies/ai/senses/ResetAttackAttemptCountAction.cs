/// <summary>Counts its attacks anew.</summary>
public sealed class ResetAttackAttemptCountAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => machine.Owner.ResetAttackAttemptCount();
}
