public sealed class IsActionDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.isActionInProgress;
}
