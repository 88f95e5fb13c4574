using Engine;

/// <summary>
/// The screen on which the player raises the hero's four equipment slots. <see cref="SlotEnforceUIController"/> fills
/// it and knows what a raise costs.
/// </summary>
public sealed class SlotEnforceUI : PopupUI
{
    public required SlotEnforceUIController controller;

    /// <summary>One tab for each <see cref="EquipmentType"/>.</summary>
    public required EquipmentSlotUI[] tabs;

    /// <summary>The chosen slot, with the piece that is worn there.</summary>
    public required EquipmentSlotUI enforceSlotIcon;
    public required ToolSparks enforceSlotFx;
    public required GrindWheel wheel;
    public required Text enforceNameText,
        enforceLevelBeforeText,
        enforceLevelAfterText;

    /// <summary>Shows by how much the slot raises each piece.</summary>
    public required SlotEnforceLine slotLine;

    /// <summary>The stats of the piece that is worn there now.</summary>
    public required SlotEnforceLine[] statLines;

    public required Button enforceButton;

    /// <summary>Turns on the button when an answer is late.</summary>
    public required Box enforceWaiting;
    public required Text enforceCostText,
        ownedCountText;

    /// <summary>What the raise adds to the hero's power.</summary>
    public required Text powerText;

    /// <summary>Says where grindstones come from, when there are too few.</summary>
    public required Text moreText;

    /// <summary>The colour of the signs of all slots that aren't chosen.</summary>
    public required Color enforceOtherColor,
        enforceCostInsufficientColor;

    public required Rows setBonusRows;
}
