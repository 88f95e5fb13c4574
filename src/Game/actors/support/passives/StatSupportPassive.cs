/// <summary>Changes a stat for good.</summary>
public sealed class StatSupportPassive : SupportPassive
{
    public required StatType stat;
    public required ModifierType modifier;

    /// <summary>From what players read to what the stat counts in.</summary>
    public float scale = 0.01f;

    public void Apply(AttributeSystem stats, float value, string source) =>
        stats.AddModifier(stat, new(value * scale, modifier, source, StatModifierLayer.Meta));
}
