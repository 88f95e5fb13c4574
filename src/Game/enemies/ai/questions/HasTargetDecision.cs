/// <summary>Whether it sees somebody, or is after somebody whom it doesn't see.</summary>
public sealed class HasTargetDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.HasAnyChaseTarget();
}
