/// <summary>What a piece of equipment adds to a stat.</summary>
public sealed class EquipmentStat
{
    public StatType statType;
    public ModifierType modifierType;

    /// <summary>Of a new piece.</summary>
    public float value;
}
