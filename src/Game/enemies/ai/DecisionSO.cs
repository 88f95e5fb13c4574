/// <summary>A question that leads an enemy from one state to the next. Shared, so it keeps nothing.</summary>
public abstract class DecisionSO : ContentRecord
{
    public abstract bool Decide(StateMachine machine);
}

/// <summary>Several questions in one.</summary>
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

    /// <summary>No question at all is a yes.</summary>
    public static bool Evaluate(DecisionEntry[] entries, Operator logicalOperator, StateMachine machine)
    {
        if (entries.Length == 0)
            return true;
        // One yes is enough where any will do, and one no where all are needed.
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
