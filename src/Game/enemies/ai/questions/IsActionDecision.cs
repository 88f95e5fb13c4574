/// <summary>Whether it is in the middle of an action.</summary>
public sealed class IsActionDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.isActionInProgress;
}
