/// <summary>Where a piece of equipment is worn. Slots are always walked in this order.</summary>
public enum EquipmentType
{
    Earring = 0,
    Necklace = 1,
    Ring = 2,
    Bracelet = 3,
}
