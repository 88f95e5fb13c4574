using static EquipmentSpecialEffectType;

/// <summary>An extra that a piece of equipment gives once it is rare enough. It doesn't grow with the piece.</summary>
public sealed class EquipmentSubOption : IChecked
{
    public ItemRarity unlockRarity;

    /// <summary>The option simply changes the stat.</summary>
    public bool applyStatModifier;
    public bool forceLockedDisplay;
    public StatType statType;
    public ModifierType modifierType;
    public float value;
    public EquipmentSpecialEffectType specialEffectType;

    /// <summary>A fraction, or a percentage if it is above 1.</summary>
    public float triggerChance;

    /// <summary>In seconds, like <see cref="cooldown"/>.</summary>
    public float duration;
    public float cooldown;

    /// <summary>A second number, whose meaning depends on the effect.</summary>
    public float auxiliaryValue;
    public ConditionDatabase.Entry? condition;

    public string localizationKey = "";
    public string[] localizationArgs = [];

    /// <summary>Shown when the key has no text.</summary>
    public string fallbackText = "";

    /// <summary>The combat power counts it as this much more damage of all kinds.</summary>
    public float combatPowerAllDamageEquivalent;

    public ConditionData? conditionData => condition?.data ?? condition?.dataByGrade.FirstOrDefault();

    /// <summary>Refuses an option that could never do anything.</summary>
    public void Check(ContentCheck check)
    {
        check.That(applyStatModifier || specialEffectType != None, specialEffectType);
        if (specialEffectType is OnAttackApplyConditionChance or OnNormalAttackHealChance)
            check.That(triggerChance > 0, triggerChance);
        if (specialEffectType == OnAttackApplyConditionChance && condition is null)
            check.Mistake($"{specialEffectType} needs a condition");
    }
}
