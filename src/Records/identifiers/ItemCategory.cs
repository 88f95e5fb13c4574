/// <summary>The group of the catalog in which an item is found.</summary>
public enum ItemCategory
{
    Blessing = 0,
    Consumable = 1,
    Equipment = 2,
    Material = 3,
    Currency = 4,
    CharacterFragment = 5,
    SystemItem = 6,
    Stone = 7,
}
