/// <summary>
/// Only for others who build on this game. They find looks that were made for a season here: the last one of a hero
/// with at least two besides the first. The game itself reads <see cref="PlayerSkinData.title"/>.
/// </summary>
public static class PaidCostumeDisplayUtil
{
    const int LeastSkins = 2;

    public static bool HasPaidCostumeSlot(PlayerData? hero) => GetPaidCostumeSkinIndex(hero) >= LeastSkins;

    /// <summary>The number of that look; -1 for a hero without one.</summary>
    public static int GetPaidCostumeSkinIndex(PlayerData? hero) =>
        hero?.skins.Count >= LeastSkins ? hero.skins.Count : -1;

    public static bool IsPaidCostumeSkinIndex(PlayerData? hero, int skinIndex) =>
        skinIndex >= 1 && skinIndex == GetPaidCostumeSkinIndex(hero);

    /// <summary>Finds the key of that name. A hero who isn't listed here shows his own title instead.</summary>
    public static bool TryGetPaidCostumeThemeKey(PlayerType type, out string key)
    {
        key = type switch
        {
            PlayerType.Warrior or PlayerType.Mage or PlayerType.Archer or PlayerType.Dwarf => "Skin_SunnyBeach_Name",
            PlayerType.Dudi or PlayerType.Tsubaki => "Skin_SpringPicnic_Name",
            PlayerType.Karon => "Skin_BoldThreat_Name",
            PlayerType.Silvia => "Skin_BunnyAgent_Name",
            _ => "",
        };
        return key.Length > 0;
    }
}
