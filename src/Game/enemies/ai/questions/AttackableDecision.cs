/// <summary>Whether it has an attack in mind.</summary>
public sealed class AttackableDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => machine.blackBoard.possibleAttack is not null;
}
