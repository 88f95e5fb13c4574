/// <summary>The stats that the karma shop raises. The server is sent the names.</summary>
public enum KarmaShopStatType
{
    None = 0,
    Hp = 1,
    Attack = 2,
    Defence = 3,
    CriticalRate = 4,
    CriticalDamage = 5,
    MoveSpeed = 6,
    AttackSpeed = 7,
    Cooldown = 8,
    Range = 9,
    ChargeTime = 10,
    DamageReductionRate = 11,
    CurseCount = 12,
    Shield = 13,
}
