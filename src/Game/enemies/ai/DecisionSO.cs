/// <summary>
/// A question whose answer can lead an enemy to another state. All enemies share it, so it stores nothing.
/// </summary>
public abstract class DecisionSO : ContentRecord
{
    public abstract bool Decide(StateMachine machine);
}

/// <summary>Combines several questions into one.</summary>
public sealed class CompositeDecisionSO : DecisionSO
{
    public Operator logicalOperator;
    public DecisionEntry[] decisions = [];

    public override bool Decide(StateMachine machine) => DecisionEntry.Evaluate(decisions, logicalOperator, machine);
}

public sealed class DecisionEntry
{
    public required DecisionSO decision;
    public bool negate;

    /// <summary>With no questions the answer is yes.</summary>
    public static bool Evaluate(DecisionEntry[] entries, Operator logicalOperator, StateMachine machine)
    {
        if (entries.Length == 0)
            return true;
        // With OR the first yes settles the answer, with AND the first no.
        bool settling = logicalOperator == Operator.OR;
        foreach (DecisionEntry entry in entries)
        {
            bool answer = entry.decision.Decide(machine) != entry.negate;
            if (answer == settling)
                return settling;
        }
        return !settling;
    }
}

public enum Operator
{
    AND = 0,
    OR = 1,
}
