/// <summary>Whether its state has lasted so many seconds.</summary>
public sealed class CheckStateElapsedTimeDecision : DecisionSO
{
    public float targetSeconds = 1;

    /// <summary>True also at that very moment.</summary>
    public bool inclusive = true;

    public override bool Decide(StateMachine machine) =>
        inclusive ? machine.StateElapsedTime >= targetSeconds : machine.StateElapsedTime > targetSeconds;
}
