/// <summary>The catalog in which a visual effect is found.</summary>
public enum EffectCategory
{
    Player = 0,
    Bless = 1,
    Enemy = 2,
    UI = 3,
    Environment = 4,
    CharacterAttack = 5,
}
