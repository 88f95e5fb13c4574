/// <summary>Whether it sees an opponent, or is after one that it doesn't see.</summary>
public sealed class HasTargetDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.HasAnyChaseTarget();
}
