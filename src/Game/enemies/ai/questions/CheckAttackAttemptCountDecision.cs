/// <summary>Compares how often it has tried to attack since the count was last reset.</summary>
public sealed class CheckAttackAttemptCountDecision : DecisionSO
{
    /// <summary>
    /// The right side of the comparison: with LessThan and 3, counts below 3 pass. With both
    /// defaults the first attempt is enough.
    /// </summary>
    public int targetCount = 1;
    public IntComparisonType comparisonType = IntComparisonType.GreaterThanOrEqual;

    public override bool Decide(StateMachine machine)
    {
        int count = machine.Owner.AttackAttemptCount;
        // A comparison type outside the named values gives false instead of throwing.
        return comparisonType switch
        {
            IntComparisonType.Equal => count == targetCount,
            IntComparisonType.GreaterThan => count > targetCount,
            IntComparisonType.GreaterThanOrEqual => count >= targetCount,
            IntComparisonType.LessThan => count < targetCount,
            IntComparisonType.LessThanOrEqual => count <= targetCount,
            _ => false,
        };
    }
}

/// <summary>
/// The explicit numbers keep each name's value when the names are reordered or one is inserted.
/// </summary>
public enum IntComparisonType
{
    Equal = 0,
    GreaterThan = 1,
    GreaterThanOrEqual = 2,
    LessThan = 3,
    LessThanOrEqual = 4,
}
