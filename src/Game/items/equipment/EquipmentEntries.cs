using OutGame.Backend;
using static EquipmentService;

/// <summary>
/// Carries a piece from the server (<see cref="EquipmentEntryFb"/>) to whoever asks for it
/// (<see cref="EquipmentEntryDto"/>), into the save (<see cref="EquipmentSaveData"/>) and into the bag
/// (<see cref="EquipmentInstance"/>). What a piece knows has to be copied on each of these ways.
/// </summary>
static class EquipmentEntries
{
    public static List<EquipmentEntryDto> FromServer(List<EquipmentEntryFb>? told) =>
        [
            .. (told ?? []).Select(static piece => new EquipmentEntryDto
            {
                InstanceId = piece.instanceId,
                ItemId = piece.itemId,
                CurrentRarity = piece.currentRarity,
                EnhancementLevel = piece.enhancementLevel,
                EquippedSlot = piece.equippedSlot,
                IsProtected = piece.isProtected,
            }),
        ];

    /// <summary>Null for a piece that this game doesn't know.</summary>
    /// <param name="rarityOf">Gets the item and the server's rarity, as <see cref="RarityOf(int, int)"/> does.</param>
    public static EquipmentSaveData? ToSave(EquipmentEntryDto piece, Func<int, int, int?> rarityOf) =>
        rarityOf(piece.ItemId, piece.CurrentRarity) is { } rarity
            ? new()
            {
                instanceId = piece.InstanceId,
                itemId = piece.ItemId,
                rarity = rarity,
                enhancementLevel = piece.EnhancementLevel,
                isEquipped = !string.IsNullOrEmpty(piece.EquippedSlot),
                isProtected = piece.IsProtected,
            }
            : null;

    /// <summary>Null for a piece that this game doesn't know.</summary>
    public static EquipmentInstance? FromSave(EquipmentSaveData kept)
    {
        if (ItemOf(kept.itemId) is not { } item)
            return null;
        var piece = new EquipmentInstance(item, RarityOf(item, kept.rarity), kept.enhancementLevel, kept.instanceId);
        piece.SetProtected(kept.isProtected);
        return piece;
    }

    public static EquipmentSaveData ToSave(EquipmentInstance piece, bool isWorn) =>
        new()
        {
            instanceId = piece.InstanceID,
            itemId = piece.Data.itemID,
            rarity = (int)piece.CurrentRarity,
            enhancementLevel = piece.EnhancementLevel,
            isEquipped = isWorn,
            isProtected = piece.IsProtected,
        };

    /// <summary>Null for a piece that this game doesn't know.</summary>
    public static int? RarityOf(int item, int told) => ItemOf(item) is { } known ? (int)RarityOf(known, told) : null;

    static ItemRarity RarityOf(EquipmentItem item, int told) => (ItemRarity)Math.Max((int)item.baseRarity, told);

    static EquipmentItem? ItemOf(int id) => DataManager.Instance.ItemDB.GetItemByID(id) as EquipmentItem;
}
