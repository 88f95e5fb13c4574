/// <summary>A bonus that a hero keeps for good from a breakthrough on.</summary>
public sealed class BreakthroughBonus
{
    /// <summary>From 1 to 5.</summary>
    public required int level;
    public required StatType stat;
    public ModifierType kind = ModifierType.Percent;

    /// <summary>A fraction: 0.05 is 5 %.</summary>
    public required float amount;
}
