using Engine;

/// <summary>Asks how many of a thing the player wants to use. <see cref="ItemUsePopupController"/> fills it.</summary>
public sealed class ItemUsePopupUI : PopupUI
{
    public required Button minButton,
        minusButton,
        plusButton,
        maxButton,
        cancelButton,
        confirmButton;
    public required Text titleText,
        mainText,
        quantityText,
        ownedText;
    public required Image thing;

    public override Button? WayBackForKeys => cancelButton;
}
