using Engine;

/// <summary>One cell of a reward list.</summary>
public sealed class RewardSlot : Component
{
    public required Image icon,
        frame;
    public required Text amount;
    public required SceneObject plain;

    /// <summary>Left out where there is no room for a name.</summary>
    public Text? itemName;

    /// <summary>Holds the card of a piece of equipment, which is made when the first one comes.</summary>
    public SceneObject? piece;
    public Template? card;

    /// <summary>One frame for each rarity, from common on.</summary>
    public required Picture[] rarityFrames;

    /// <summary>Null as long as the cell has never shown a piece of equipment.</summary>
    public EquipmentSlotUI? Card { get; private set; }

    /// <param name="item">Null for an item that no catalog knows. Only its amount is shown.</param>
    /// <param name="tell">Called when the card of a piece of equipment is pressed.</param>
    public void Show(Item? item, int count, Action tell)
    {
        Show(item?.itemIcon, AnimatedCurrencyDisplay.FormatCount(count), item?.displayRarity);
        itemName?.WriteBy(() => item is null ? "" : EquipmentNames.Of(item));
        if (piece is null)
            return;
        piece.IsOn = item is EquipmentItem;
        if (item is not EquipmentItem equipment)
            return;
        icon.Object.IsOn = frame.Object.IsOn = false;
        if (count == 1)
            amount.Value = "";
        Card ??= card!.Copy(piece).Need<EquipmentSlotUI>(); // A file with a place for it names its card.
        Card.Setup(new(equipment), _ => tell());
    }

    /// <param name="rarity">Null for something without a rarity, which has a plain frame.</param>
    public void Show(Picture? picture, string count, ItemRarity? rarity = null)
    {
        icon.picture = picture;
        icon.Object.IsOn = picture is not null;
        amount.Value = count;
        plain.IsOn = rarity is null;
        frame.Object.IsOn = rarity is not null;
        if (rarity is { } known)
            frame.picture = rarityFrames[(int)known];
    }
}
