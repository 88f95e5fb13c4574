/// <summary>The loot tables that enemies and objects ask for.</summary>
public enum LootTableID
{
    None = 0,
    Monster_Common = 1,
    Destructible_Wall_Common = 2,
    Destructible_Pot_Common = 3,
    Destructible_Pot_Gold = 4,
    Destructible_Skull_Common = 5,
    Chest_Wooden_Normal = 6,
    Chest_Golden_Rare = 7,
    Chest_Special = 8,
    Altar_Blessing_Pool = 9,
}
