/// <summary>One rolled option of a stone, as it is stored and sent.</summary>
public sealed class StoneSubOptionSave
{
    public string? optionKey;
    public int statType;
    public int modifierType;
    public int optionRarity;
    public float value;

    public static StoneSubOptionSave FromRuntime(StoneSubOption option) =>
        new()
        {
            optionKey = option.optionKey,
            statType = (int)option.statType,
            modifierType = (int)option.modifierType,
            optionRarity = (int)option.optionRarity,
            value = option.value,
        };

    /// <summary>Numbers that this version does not know become 0.</summary>
    public StoneSubOption ToRuntime() =>
        new()
        {
            optionKey = optionKey,
            statType = Known((StatType)statType),
            modifierType = Known((ModifierType)modifierType),
            optionRarity = Known((ItemRarity)optionRarity),
            value = value,
        };

    static T Known<T>(T stored)
        where T : struct, Enum => Enum.IsDefined(stored) ? stored : default;
}
