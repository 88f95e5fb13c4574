/// <summary>What the karma shop sells for one run. The server is sent the names.</summary>
public enum KarmaShopConsumableType
{
    None = 0,
    Gold = 1,
    Key = 2,
    Pickaxe = 3,
    CurseCount = 4,
    ResonanceStone = 5,
    EquipmentGachaNormal = 6,
    StarSeed = 8,
}
