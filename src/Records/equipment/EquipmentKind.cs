/// <summary>What the item number of a piece of equipment says about it.</summary>
public readonly record struct EquipmentKind(ItemRarity Rarity, EquipmentType Slot, int Tier, int Line)
{
    const int First = 10_000,
        ARarity = 1000,
        ASlot = 100,
        ATier = 10;

    public int ItemId => First + ARarity * (int)Rarity + ASlot * (int)Slot + ATier * Tier + Line;

    public static EquipmentKind Of(int itemId) =>
        new(
            (ItemRarity)(itemId / ARarity - First / ARarity),
            (EquipmentType)(itemId % ARarity / ASlot),
            itemId % ASlot / ATier,
            itemId % ATier
        );
}
