/// <summary>One change of a stat. Whoever adds it keeps it, or its source, to take it away again.</summary>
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

    /// <summary>The very same object. Texts are compared by what they say, since they may be built anew.</summary>
    public static bool AreSame(object? source, object? other) =>
        ReferenceEquals(source, other) || source is string text && other is string same && text == same;
}

public enum StatModifierLayer
{
    /// <summary>Counts as <see cref="Run"/>.</summary>
    Unspecified = 0,

    /// <summary>The account's: equipment, stones, upgrades.</summary>
    Meta = 1,

    /// <summary>Changes of this run: blessings, karma, conditions.</summary>
    Run = 2,

    /// <summary>Changes that each multiply by themselves.</summary>
    Etc = 3,
}
