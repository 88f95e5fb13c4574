/// <summary>A character's stats.</summary>
public enum StatType
{
    /// <summary>
    /// Being 0, this is also what a statType that was never set means.
    /// </summary>
    Hp = 0,
    Energy = 1,
    DefenceRate = 2,
    Attack = 3,
    MoveSpeed = 4,
    CriticalRate = 5,
    CriticalDamage = 6,
    Cooldown = 7,
    Range = 8,
    /// <summary>
    /// KarmaShopStatType counts differently: its 9 is Range, so a cast between them changes the
    /// stat.
    /// </summary>
    AttackSpeed = 9,
    ChargeTime = 10,
    DamageReductionRate = 11,
    AllDamage = 12,
    BossDamage = 13,
    NormalMonsterDamage = 14,
    SkillDamage = 15,
    NormalAttackDamage = 16,
}
