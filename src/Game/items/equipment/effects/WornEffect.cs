using static EquipmentSpecialEffectType;

/// <summary>One effect of one piece. Options of the same kind on a piece add up.</summary>
sealed class WornEffect(EquipmentInstance piece, EquipmentSpecialEffectType type)
{
    const float UsualThreshold = 0.5f,
        UsualStormSeconds = 2,
        UsualGustSeconds = 3;

    float _cooldown,
        _duration;

    /// <summary>
    /// A threshold, a part of the health or a time, depending on the effect. 0 when the options name none.
    /// </summary>
    float _auxiliary;

    public EquipmentInstance Piece => piece;
    public EquipmentSpecialEffectType Type => type;
    public StatType Stat { get; private set; }
    public ModifierType Modifier { get; private set; }
    public ConditionData? Condition { get; private set; }
    public float Value { get; private set; }
    public float Chance { get; private set; }

    /// <summary>Whether a conditional effect holds now.</summary>
    public bool IsOn { get; set; }

    public bool IsConditional => type is HealthRatioAboveStatBuff or HealthRatioBelowStatBuff or HasShieldStatBuff;
    public float HealPart => _auxiliary > 0 ? _auxiliary : Value;

    /// <summary>How long the storm rests. The cooldown of an option makes that shorter.</summary>
    public float StormSeconds =>
        Math.Max(0, (_auxiliary > 0 ? _auxiliary : UsualStormSeconds) - Math.Max(0, _cooldown));
    public float GustSeconds => _duration > 0 ? _duration : UsualGustSeconds;

    float Threshold => _auxiliary > 0 ? _auxiliary : UsualThreshold;

    public void Add(EquipmentSubOption option)
    {
        Stat = option.statType;
        Modifier = option.modifierType;
        Value += option.value;
        Chance += option.triggerChance > 1 ? option.triggerChance / 100 : option.triggerChance;
        _duration += option.duration;
        _cooldown += option.cooldown;
        // Parts of the health add up. Of thresholds and times the first one counts.
        if (type == OnNormalAttackHealChance)
            _auxiliary += option.auxiliaryValue;
        else if (_auxiliary <= 0)
            _auxiliary = option.auxiliaryValue;
        Condition ??= option.conditionData;
    }

    public bool Wants(float healthRatio, bool hasShield) =>
        type switch
        {
            HealthRatioAboveStatBuff => healthRatio >= Threshold,
            HealthRatioBelowStatBuff => healthRatio <= Threshold,
            _ => hasShield,
        };
}
