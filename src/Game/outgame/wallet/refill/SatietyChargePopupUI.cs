using Engine;

/// <summary>
/// The popup in which the player refills his satiety. <see cref="BoostPopup"/> has the same layout, but only some of
/// these parts. Each <see cref="RefillFood"/> fills and serves its own.
/// </summary>
public class SatietyChargePopupUI : PopupUI
{
    public required Button AdChargeButton,
        AdFreeChargeButton,
        GemChargeButton,
        CloseButton;
    public required Text GemPriceLabel,
        AdCountLabel,
        GemCountLabel;

    /// <summary>For the two foods that only the refill popup offers.</summary>
    public Button? ChocolateUseButton,
        PreservedFoodUseButton;
    public Text? ChocolateCountLabel,
        PreservedFoodCountLabel;

    /// <summary>For screens that have more around the two buttons of the pot. Ours have nothing there.</summary>
    public Box? AdButtonVisual,
        AdFreeButtonVisual;

    /// <summary>Not used, since that button is always shown.</summary>
    public Box? GemButtonVisual;

    public override Button? WayBackForKeys => CloseButton;

    public override void GoBack() => CloseButton.Press();

    /// <summary>Shows one of two buttons: with an advertisement, or free.</summary>
    public void ShowAdOrFree()
    {
        bool isAdNeeded = ShopManager.Ads is not null;
        AdChargeButton.Object.IsOn = isAdNeeded;
        AdButtonVisual?.Object.IsOn = isAdNeeded;
        AdFreeChargeButton.Object.IsOn = !isAdNeeded;
        AdFreeButtonVisual?.Object.IsOn = !isAdNeeded;
    }
}
