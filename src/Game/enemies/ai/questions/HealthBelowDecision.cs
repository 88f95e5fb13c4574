/// <summary>Whether it has less than that part of its health left.</summary>
public sealed class HealthBelowDecision : DecisionSO
{
    public required float part;

    public override bool Decide(StateMachine machine) => machine.Owner?.HealthSystem is { } health && health.HealthRatio < part;
}
