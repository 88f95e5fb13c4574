/// <summary>A bonus for one attack. It lasts until its source removes it, or for a single use or hit.</summary>
public sealed class AttackModifier(object source, BonusType type, float value)
{
    public object Source { get; } = source;
    public BonusType Type { get; } = type;

    /// <summary>Percentages are fractions: 0.2 is 20 % more.</summary>
    public float Value { get; } = value;
}

public enum BonusType
{
    ConstDamage = 0,
    PercentDamage = 1,
    ConstCriticalRate = 2,
    ConstCriticalDamage = 3,
    PercentCriticalDamage = 4,
    ConditionApplyChance = 5,
    SubAttackTriggerChance = 6,
    Range = 7,
    Cooldown = 8,

    /// <summary>The hit may break walls, whatever the value.</summary>
    DestroyWall = 9,

    /// <summary>The hit is critical, whatever the value.</summary>
    OnetimeCritical = 10,
    TrapImmunity = 11,
}
