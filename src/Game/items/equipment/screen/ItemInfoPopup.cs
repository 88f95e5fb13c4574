using Engine;

/// <summary>Shows all about a piece of equipment: what it gives now, and what it will give once it is rarer.</summary>
public sealed class ItemInfoPopup : PopupUI
{
    public required Text itemNameText,
        itemDescriptionText;
    public required ShownRarity itemRarity;
    public required EquipmentSlotUI slot;
    public required EquipmentStatLine[] stats;
    public required EquipmentSubOptionLine[] subOptions;
    public required Button equipButton,
        unequipButton;

    EquipmentInstance? _currentEquipment;

    static EquipmentManager Equipment => EquipmentManager.Instance;

    /// <param name="showActions">A piece that the player owns can be put on or taken off here.</param>
    public void PrepareAndOpen(EquipmentInstance? equipment, bool showActions)
    {
        if (equipment is null)
            return;
        _currentEquipment = equipment;
        equipButton.Object.IsOn = showActions && IsAmong(Equipment.Inventory);
        unequipButton.Object.IsOn = showActions && IsAmong(Equipment.EquippedItems.Values);

        slot.Setup(equipment, null);
        // Holding the cell would open these details again, and with the buttons.
        slot.SetButtonInteractableState(false);
        itemNameText.WriteBy(() => EquipmentNames.Of(equipment.Data));
        itemRarity.Show(equipment);
        itemDescriptionText.Object.IsOn = equipment.Data.localizedDescription is not null;
        itemDescriptionText.WriteBy(() => UiLocalizationHelper.Read(equipment.Data.localizedDescription) ?? "");

        EquipmentStatLine.ShowAll(stats, equipment);
        for (int i = 0; i < subOptions.Length; i++)
            subOptions[i].Show(equipment, equipment.Data.subOptions.ElementAtOrDefault(i));
        Open();

        bool IsAmong(IEnumerable<EquipmentInstance> pieces) =>
            pieces.Any(piece => piece.InstanceID == equipment.InstanceID);
    }

    protected override void Created()
    {
        base.Created();
        equipButton.Authored += () => Do(static (equipment, piece) => equipment.Equip(piece));
        unequipButton.Authored += () => Do(static (equipment, piece) => equipment.Unequip(piece.Data.equipmentType));
    }

    void Do(Action<EquipmentManager, EquipmentInstance> change)
    {
        // All pieces may have been made anew since the popup was opened.
        if (Equipment.FindOwnedEquipment(_currentEquipment?.InstanceID) is { } piece)
            change(Equipment, piece);
        Close();
    }
}
