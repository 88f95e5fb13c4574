using Engine;

/// <summary>The stats that a hero or an enemy starts from.</summary>
public sealed class CharacterData : ContentRecord
{
    public int maxHp;
    public int startShield;
    public int energy;
    public float defenceRate;
    public float damageReductionRate;
    public int attackDamage;
    /// <summary>In cells.</summary>
    public int attackDistance;
    public float moveSpeed;
    /// <summary>0 for the same as <see cref="moveSpeed"/>.</summary>
    public float attackSpeed;
    public float skillDamageRate;
    /// <summary>From 0 to 100.</summary>
    public int criticalRate;
    public float criticalDamageRate;
    /// <summary>In cells.</summary>
    public Vector2Int gridSize = new(1, 1);
    public bool pushImmune;
    public bool statusEffectImmune;

    // In seconds.
    public float moveClipLength = 0.4f;
    public float attackClipLength = 0.5f;
    public float skillClipLength = 0.4f;
    public float chargeTime = 0.5f;

    public int MaxHp => maxHp;
    public int StartShield => startShield;
    public int Energy => energy;
    public float DefenceRate => defenceRate;
    public float DamageReductionRate => damageReductionRate;
    public int AttackDamage => attackDamage;
    public int AttackDistance => attackDistance;
    public float MoveSpeed => moveSpeed;
    public float AttackSpeed => attackSpeed > 0 ? attackSpeed : moveSpeed;
    public float SkillDamageRate => skillDamageRate;
    public int CriticalRate => criticalRate;
    public float CriticalDamageRate => criticalDamageRate;
    public float MoveClipLength => moveClipLength;
    public float AttackClipLength => attackClipLength;
    public float SkillClipLength => skillClipLength;
    public float ChargeTime => chargeTime;
    public Vector2Int GridSize => gridSize;
    public bool IsPushImmune => pushImmune;
    public bool IsStatusEffectImmune => statusEffectImmune;
}
