using Engine;

/// <summary>
/// One place on a merchant's counter: an item on its cushion, its name, and its price on a tag. After a sale the
/// cushion is bare.
/// </summary>
public sealed class ShopSlotUI : Component
{
    const float Lift = 30,
        LiftSeconds = 0.2f,
        Larger = 1.15f;

    public required Button purchaseButton;

    /// <summary>All that vanishes when the item is sold.</summary>
    public required Box goods;

    /// <summary>The item on the cushion, which rises when it is chosen.</summary>
    public required Box thing;
    public required Image itemIcon;

    /// <summary>For blessings, as they lie on the board.</summary>
    public required BingoSlotUI blessingSlot;
    public required DrawnSign drawnSign;
    public required Text itemNameLocalizer,
        priceText,
        discountPercentText;
    public required Image tag,
        coin;
    public required Box discountIndicator,
        rays;
    public required Picture tagPicture,
        dearTagPicture;
    public Color priceColor,
        salePriceColor,
        dearPriceColor,
        dearCoinTint;

    bool _isSelected;

    /// <summary>The blessing takes no presses itself, so a press there chooses the place like any other.</summary>
    protected override void Created() => blessingSlot.SetInteractable(false);

    /// <param name="discountPercent">0 for the usual price.</param>
    public void DisplayItem(Item item, BlessInstance? blessing, int price, int discountPercent, bool isAffordable)
    {
        bool isBlessing = item is Bless,
            isHidden = isBlessing && KarmaHiddenBlessingWorld.ShouldHide;
        goods.Object.IsOn = purchaseButton.isPressable = true;
        blessingSlot.Object.IsOn = isBlessing && !isHidden;
        if (blessingSlot.Object.IsOn)
            blessingSlot.SetBless(blessing);
        itemIcon.picture = isHidden ? KarmaHiddenBlessingVisual.ReplacementSprite : item.itemIcon;
        itemIcon.Object.IsOn = !blessingSlot.Object.IsOn && itemIcon.picture is not null;
        if (isHidden)
            itemNameLocalizer.Value = "?";
        else
            itemNameLocalizer.Show(item.localizedName.Name);
        priceText.Value = AnimatedCurrencyDisplay.FormatNumber(price);
        tag.picture = isAffordable ? tagPicture : dearTagPicture;
        priceText.color =
            !isAffordable ? dearPriceColor
            : discountPercent > 0 ? salePriceColor
            : priceColor;
        coin.tint = isAffordable ? Color.White : dearCoinTint;
        discountIndicator.Object.IsOn = discountPercent > 0;
        discountPercentText.Show("zeriz.sale", discountPercent);
    }

    /// <summary>
    /// Shows the bare cushion. After a sale it can still be pressed, so that the frame of the keys stays there. If the
    /// frame went on by itself, the next key would lead from a place that the player doesn't expect.
    /// </summary>
    /// <param name="wasSold">False where the merchant never had anything.</param>
    public void SetAsSoldOut(bool wasSold)
    {
        goods.Object.IsOn = false;
        purchaseButton.isPressable = wasSold;
    }

    public void SetSelected(bool isSelected)
    {
        if (_isSelected == isSelected)
            return;
        _isSelected = rays.Object.IsOn = isSelected;
        Game.Tweens.Kill(thing.Object);
        float from = thing.Shift.Y,
            to = isSelected ? Lift : 0;
        Game.Tweens.Run(thing.Object, LiftSeconds, part => thing.Shift = new(0, from + (to - from) * part))
            .With(Ease.OutBack);
        thing.Object.ScaleTo(isSelected ? Larger : 1, LiftSeconds).With(Ease.OutBack);
    }

    /// <summary>Lets the item fall onto its cushion.</summary>
    public void Drop(float height, float delaySeconds, float seconds)
    {
        Game.Tweens.Kill(goods.Object);
        goods.Shift = new(0, height);
        Game.Tweens.Run(goods.Object, seconds, part => goods.Shift = new(0, height * (1 - part)))
            .With(Ease.OutQuad)
            .After(delaySeconds);
        if (blessingSlot.Object.IsOn)
            drawnSign.Turn();
    }
}
