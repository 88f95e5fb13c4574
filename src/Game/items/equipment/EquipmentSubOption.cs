/// <summary>What a piece of equipment gives besides, once it is rare enough. Nothing makes that grow.</summary>
public sealed class EquipmentSubOption
{
    public ItemRarity unlockRarity;

    /// <summary>The option simply changes the stat.</summary>
    public bool applyStatModifier;
    public bool forceLockedDisplay;
    public StatType statType;
    public ModifierType modifierType;
    public float value;
    public EquipmentSpecialEffectType specialEffectType;

    /// <summary>A part, or above 1 a percentage.</summary>
    public float triggerChance;

    /// <summary>In seconds, as the one below.</summary>
    public float duration;
    public float cooldown;

    /// <summary>A second number, whatever the effect makes of it.</summary>
    public float auxiliaryValue;
    public ConditionDatabase.Entry? condition;

    public string localizationKey = "";
    public string[] localizationArgs = [];

    /// <summary>Where the key leads nowhere.</summary>
    public string fallbackText = "";

    /// <summary>The combat power counts it as this much more damage of all kinds.</summary>
    public float combatPowerAllDamageEquivalent;

    public ConditionData? conditionData => condition?.data ?? condition?.dataByGrade.FirstOrDefault();
}
