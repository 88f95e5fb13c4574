/// <summary>Changes a stat for good.</summary>
public sealed class StatSupportPassive : SupportPassive
{
    public required StatType stat;
    public required ModifierType modifier;

    /// <summary>The factor from the value that players read to the one that the stat takes.</summary>
    public float scale = 0.01f;

    public void Apply(AttributeSystem stats, float value, string source) =>
        stats.AddModifier(stat, new(value * scale, modifier, source, StatModifierLayer.Meta));
}
