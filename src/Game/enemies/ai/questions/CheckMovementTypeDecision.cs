/// <summary>Whether the attack that it has decided on uses this kind of movement.</summary>
public sealed class CheckMovementTypeDecision : DecisionSO
{
    public AIMovementType requiredType;

    public override bool Decide(StateMachine machine) =>
        machine.blackBoard.possibleAttack is { } attack && attack.movementType == requiredType;
}
