using Engine;

/// <summary>
/// One place on a merchant's counter: something on its cushion, its name, and its price on a tag. What was sold leaves
/// the cushion bare.
/// </summary>
public sealed class ShopSlotUI : Component
{
    const float Lift = 30,
        LiftSeconds = 0.2f,
        Larger = 1.15f;

    public required Button purchaseButton;

    /// <summary>Whatever goes when it is sold.</summary>
    public required Box goods;

    /// <summary>What stands on the cushion; it rises when it was chosen.</summary>
    public required Box thing;
    public required Image itemIcon;

    /// <summary>For blessings, as they lie on the board.</summary>
    public required BingoSlotUI blessingSlot;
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

    /// <summary>A press on the blessing chooses it, as one on its price does: what it is she tells then.</summary>
    protected override void Created() => blessingSlot.SetInteractable(false);

    /// <param name="discountPercent">0 for the usual price.</param>
    public void DisplayItem(ShopItemRuntimeData place, int price, int discountPercent, bool isAffordable)
    {
        bool isBlessing = place.item is Bless,
            isHidden = isBlessing && KarmaHiddenBlessingWorld.ShouldHide;
        goods.Object.IsOn = purchaseButton.isPressable = true;
        blessingSlot.Object.IsOn = isBlessing && !isHidden;
        if (blessingSlot.Object.IsOn)
            blessingSlot.SetBless(place.blessing);
        itemIcon.picture = isHidden ? KarmaHiddenBlessingVisual.ReplacementSprite : place.item?.itemIcon;
        itemIcon.Object.IsOn = !blessingSlot.Object.IsOn && itemIcon.picture is not null;
        if (isHidden)
            itemNameLocalizer.Value = "?";
        else if (place.item is { } item)
            itemNameLocalizer.Show(item.localizedName.Name);
        priceText.Value = AnimatedCurrencyDisplay.FormatNumber(price);
        tag.picture = isAffordable ? tagPicture : dearTagPicture;
        priceText.color =
            !isAffordable ? dearPriceColor
            : discountPercent > 0 ? salePriceColor
            : priceColor;
        coin.tint = isAffordable ? Color.White : dearCoinTint;
        discountIndicator.Object.IsOn = discountPercent > 0;
        discountPercentText.Value = $"<sale>{discountPercent}%</sale> OFF";
    }

    public void SetAsSoldOut() => goods.Object.IsOn = purchaseButton.isPressable = false;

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

    /// <summary>The thing is laid out just now.</summary>
    public void Drop(float height, float delaySeconds, float seconds)
    {
        Game.Tweens.Kill(goods.Object);
        goods.Shift = new(0, height);
        Game.Tweens.Run(goods.Object, seconds, part => goods.Shift = new(0, height * (1 - part)))
            .With(Ease.OutQuad)
            .After(delaySeconds);
    }
}
