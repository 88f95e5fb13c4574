/// <summary>The heroes.</summary>
public enum PlayerType
{
    Warrior = 0,
    Mage = 1,
    Archer = 2,
    Dwarf = 3,
    E100 = 4,
    Dudi = 5,
    Kaen = 6,
    Karon = 7,
    Tsubaki = 8,
    Silvia = 9,
    Shaman = 10,
    Shinobi = 11,
    Niv = 12,

    /// <summary>How many there are; never a hero.</summary>
    Total = 13,
}
