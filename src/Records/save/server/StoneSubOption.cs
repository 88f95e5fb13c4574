/// <summary>One rolled option of a stone, as the game uses it.</summary>
public struct StoneSubOption
{
    public string? optionKey;
    public StatType statType;
    public ModifierType modifierType;

    /// <summary>The option's own grade; the stone's may differ.</summary>
    public ItemRarity optionRarity;
    public float value;
}
