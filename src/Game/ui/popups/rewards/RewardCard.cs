using Engine;

/// <summary>
/// One cell of the reward popup: what was received, with its name. Equipment is shown as a card, as in the bag.
/// </summary>
public sealed class RewardCard : Component
{
    public required RewardSlot slot;
    public required Text itemName;

    /// <summary>Holds the card of a piece of equipment, which is made when the first one comes.</summary>
    public required SceneObject piece;
    public required Template card;

    /// <summary>Null as long as the cell has never shown a piece of equipment.</summary>
    public EquipmentSlotUI? Equipment { get; private set; }

    /// <param name="item">Null for an item that no catalog knows. Only its amount is shown.</param>
    /// <param name="tell">Called when the card of a piece of equipment is pressed.</param>
    public void Show(Item? item, int count, Action tell)
    {
        slot.Show(item?.itemIcon, AnimatedCurrencyDisplay.FormatCount(count), item?.displayRarity);
        itemName.WriteBy(() => item is null ? "" : EquipmentNames.Of(item));
        var equipment = item as EquipmentItem;
        piece.IsOn = equipment is not null;
        if (equipment is null)
            return;
        slot.icon.Object.IsOn = slot.frame.Object.IsOn = false;
        if (count == 1)
            slot.amount.Value = "";
        Equipment ??= card.Copy(piece).Need<EquipmentSlotUI>();
        Equipment.Setup(new(equipment), _ => tell());
    }
}
