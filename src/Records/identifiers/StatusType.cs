/// <summary>What can afflict or protect a character for a while.</summary>
public enum StatusType
{
    None = 0,
    Stun = 1,
    Silence = 2,
    Root = 3,
    Invincible = 4,
    Burn = 5,
    Freeze = 6,
    Charm = 7,
    Groggy = 8,
    Shock = 9,
    Bleed = 10,
    Poison = 11,
    Burrow = 12,
    Frostbite = 13,
}
