/// <summary>Whether it has been in its state for this many seconds.</summary>
public sealed class CheckStateElapsedTimeDecision : DecisionSO
{
    public float targetSeconds = 1;

    /// <summary>Also true at exactly that time.</summary>
    public bool inclusive = true;

    public override bool Decide(StateMachine machine) =>
        inclusive ? machine.StateElapsedTime >= targetSeconds : machine.StateElapsedTime > targetSeconds;
}
