/// <summary>The stats that a hero or an enemy starts from.</summary>
public sealed class CharacterData : ContentRecord
{
    public int maxHp;
    public int startShield;

    /// <summary>How much energy a hero has. It is saved, but so far nothing costs any.</summary>
    public int energy;

    /// <summary>The chance to block a hit altogether: 0.1 for one in ten.</summary>
    public float defenceRate;

    /// <summary>How much weaker the hits are that get through: 0.1 for a tenth less damage.</summary>
    public float damageReductionRate;
    public int attackDamage;

    /// <summary>In cells.</summary>
    public int attackDistance;

    /// <summary>How long a step to the next cell takes.</summary>
    public float stepSeconds;

    /// <summary>At 1 a blow lasts as long as its clip, at 2 half as long.</summary>
    public float attackSpeed = 1;

    /// <summary>How long a blow without a clip lasts.</summary>
    public float attackSeconds = 1;

    /// <summary>Nothing reads it: how hard a skill hits stands in its attack.</summary>
    public float skillDamageRate;

    /// <summary>The chance of a critical hit, in percent.</summary>
    public int criticalRate;

    /// <summary>By how much a critical hit multiplies the damage.</summary>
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
    public float AttackSpeed => attackSpeed;
    public float AttackSeconds => attackSeconds;
    public int CriticalRate => criticalRate;
    public float ChargeTime => chargeTime;
}
