namespace Server;

/// <summary>A line of equipment, reduced to what the server needs. The game reads more from the same file.</summary>
[Folder(Folder, Many = true)]
public sealed class PlainLine : EquipmentLine
{
    public List<EquipmentStat> baseStats = [];
    public PlainOption? effect;
}

/// <summary>The options that all pieces have in addition to their own.</summary>
[Folder("equipment/options")]
public sealed class PlainOptions : ContentRecord
{
    public List<PlainOption> subOptions = [];
}

public sealed class PlainOption
{
    public ItemRarity unlockRarity;
    public bool applyStatModifier;
    public StatType statType;
    public ModifierType modifierType;
    public float value;
    public EquipmentSpecialEffectType specialEffectType;
    public float combatPowerAllDamageEquivalent;
}
