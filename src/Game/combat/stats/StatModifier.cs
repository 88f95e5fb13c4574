/// <summary>One change of a stat. To remove it later, one needs the modifier itself or its source.</summary>
public sealed class StatModifier(
    float value,
    ModifierType type,
    object? source,
    StatModifierLayer layer,
    bool includeInStatDisplay = true,
    bool includeInCombatPower = true
)
{
    public float Value { get; } = value;
    public ModifierType Type { get; } = type;
    public object? Source { get; } = source;
    public StatModifierLayer Layer { get; } = layer;
    public bool IncludeInStatDisplay { get; } = includeInStatDisplay;
    public bool IncludeInCombatPower { get; } = includeInCombatPower;

    public bool IsFrom(object? source) => AreSame(Source, source);

    /// <summary>
    /// Whether both are the same object. Strings are compared by value, since they may be built again.
    /// </summary>
    public static bool AreSame(object? source, object? other) =>
        ReferenceEquals(source, other) || source is string text && other is string same && text == same;
}

public enum StatModifierLayer
{
    /// <summary>Treated as <see cref="Run"/>.</summary>
    Unspecified = 0,

    /// <summary>From the player's account: equipment, stones, upgrades.</summary>
    Meta = 1,

    /// <summary>From this run: blessings, karma, conditions.</summary>
    Run = 2,

    /// <summary>Each of these multiplies the value by itself, instead of adding up with the others.</summary>
    Etc = 3,
}
