/// <summary>What a piece of equipment does in a fight, besides plain stats.</summary>
public enum EquipmentSpecialEffectType
{
    None = 0,
    MaxHpShieldPercent = 1,
    HealthRatioAboveStatBuff = 2,
    HealthRatioBelowStatBuff = 3,
    HasShieldStatBuff = 4,
    OnAttackApplyConditionChance = 5,
    OnNormalAttackHealChance = 6,
    OnCriticalGrantNextAttackCritical = 7,
    OnCriticalTimedStatBuff = 8,
}
