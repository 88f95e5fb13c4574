/// <summary>The colour of a damage number, which says what kind of hit it was.</summary>
public enum DamageNumberStyle
{
    Normal = 0,
    Critical = 1,
    Pink = 2,
    Cyan = 3,
    Lime = 4,
    Purple = 5,
    Yellow = 6,
    PlayerDamage = 7,
    Heal = 8,
    Shield = 9,
}

public enum DamageNumberSymbol
{
    None = 0,
    Plus = 1,
    Minus = 2,
}
