using Engine;

/// <summary>
/// Raises the four places on the hero. <see cref="SlotEnforceUIController"/> fills it and knows what a raise costs.
/// </summary>
public sealed class SlotEnforceUI : PopupUI
{
    public required SlotEnforceUIController controller;

    /// <summary>One tab for each <see cref="EquipmentType"/>.</summary>
    public required EquipmentSlotUI[] tabs;

    /// <summary>The chosen one, with what is worn there.</summary>
    public required EquipmentSlotUI enforceSlotIcon;
    public required ToolSparks enforceSlotFx;
    public required GrindWheel wheel;
    public required Text enforceNameText,
        enforceLevelBeforeText,
        enforceLevelAfterText;

    /// <summary>How much more everything gives that is worn there.</summary>
    public required SlotEnforceLine slotLine;

    /// <summary>What the piece gives that is worn there now.</summary>
    public required SlotEnforceLine[] statLines;

    public required Button enforceButton;

    /// <summary>Turns on the button when an answer is late.</summary>
    public required Box enforceWaiting;
    public required Text enforceCostText,
        ownedCountText;

    /// <summary>Where grindstones come from, for those who have too few.</summary>
    public required Text moreText;

    /// <summary>Of the signs of all slots but the chosen one.</summary>
    public required Color enforceOtherColor,
        enforceCostInsufficientColor;

    public required Rows setBonusRows;
}
