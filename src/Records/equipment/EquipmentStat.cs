/// <summary>What a piece of equipment adds to a stat.</summary>
public sealed class EquipmentStat
{
    public StatType statType;
    public ModifierType modifierType;

    /// <summary>What a new piece adds.</summary>
    public float value;
}
