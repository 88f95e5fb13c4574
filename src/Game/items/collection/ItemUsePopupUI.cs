using Engine;

/// <summary>How many of a thing shall be used. <see cref="ItemUsePopupController"/> counts.</summary>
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
}
