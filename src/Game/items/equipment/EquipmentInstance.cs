/// <summary>A piece of equipment that somebody owns, or that is only shown.</summary>
public sealed partial class EquipmentInstance
{
    /// <param name="instanceId">The server's id of the piece. Left out, the piece gets a new one.</param>
    public EquipmentInstance(EquipmentItem data, ItemRarity rarity, int enhancementLevel, string? instanceId = null)
    {
        Data = data;
        CurrentRarity = rarity;
        EnhancementLevel = enhancementLevel;
        InstanceID = string.IsNullOrEmpty(instanceId) ? $"{Guid.NewGuid()}" : instanceId;
    }

    public EquipmentInstance(EquipmentItem data)
        : this(data, data.baseRarity, 0) { }

    public EquipmentItem Data { get; }
    public ItemRarity CurrentRarity { get; private set; }
    public int EnhancementLevel { get; private set; }
    public string InstanceID { get; }

    /// <summary>The piece can be neither thrown away nor used up.</summary>
    public bool IsProtected { get; private set; }

    public void SetProtected(bool isProtected) => IsProtected = isProtected;

    public bool IsSubOptionUnlocked(EquipmentSubOption subOption) => CurrentRarity >= subOption.unlockRarity;

    public List<EquipmentSubOption> GetUnlockedSpecialEffectSubOptions() =>
        Data.subOptions.FindAll(option =>
            option.specialEffectType != EquipmentSpecialEffectType.None && IsSubOptionUnlocked(option)
        );

    /// <summary>One modifier for each base stat, in their order.</summary>
    public List<StatModifier> GetFinalStats() =>
        [
            .. Data.baseStats.Select(stat => new StatModifier(
                FinalValue(stat.value),
                stat.modifierType,
                this,
                StatModifierLayer.Meta
            )),
        ];

    /// <summary>The value of a base stat on this piece, with its rarity and enhancement.</summary>
    public float FinalValue(float value) =>
        EquipmentGrowth.ValueOf(value, CurrentRarity - Data.baseRarity, EnhancementLevel);
}
