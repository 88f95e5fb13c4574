/// <summary>What a rock of the mine holds besides loot. The numbers are stored.</summary>
public enum HiddenMineSpecialContent
{
    None = 0,
    Stone = 1,
    Bomb = 2,
}
