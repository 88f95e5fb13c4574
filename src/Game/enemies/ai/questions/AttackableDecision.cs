/// <summary>Whether it has decided on an attack.</summary>
public sealed class AttackableDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.possibleAttack is not null;
}
