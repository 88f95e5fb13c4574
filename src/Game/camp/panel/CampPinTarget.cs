/// <summary>The doors of the camp that can wear a dot.</summary>
public enum CampPinTarget
{
    Shop = 0,
    Membership = 1,
    EventMode = 2,
    Pass = 3,
    Pickup = 4,
    Quest = 5,
    Post = 6,
    Dictionary = 7,
    EquipmentInventory = 8,
    StoneInventory = 9,
    CollectionInventory = 10,
    Astra = 11,
    ShellCollectEvent = 12,
    BorderBlockade = 13,
}
