using Engine;

/// <summary>
/// Ways to fill up for the next run. <see cref="BoostPopup"/> is laid out alike, and has only some of these parts.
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
    public Button? ChocolateUseButton,
        PreservedFoodUseButton;
    public Text? ChocolateCountLabel,
        PreservedFoodCountLabel;
    public Box? AdButtonVisual,
        AdFreeButtonVisual;

    /// <summary>Nothing reads it: that button is always shown.</summary>
    public Box? GemButtonVisual;

    (int Ads, int Gems, bool IsAdNeeded, TimeLeft? Again)? _offers;
    (int Chocolates, bool AreTimed, int Preserved)? _food;

    public override void GoBack() => CloseButton.Press();

    /// <param name="ads">How many times it is free today, or costs an advertisement.</param>
    /// <param name="gems">How many times it can be bought today.</param>
    /// <param name="isAdNeeded">Otherwise the pot costs nothing.</param>
    public void ShowOffers(int ads, int gems, bool isAdNeeded)
    {
        // Without an advertisement left, the popup shows the time until the next one.
        TimeLeft? again = ads > 0 ? null : TimeLeft.Until(DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, 0));
        if (_offers == (ads, gems, isAdNeeded, again))
            return;
        _offers = (ads, gems, isAdNeeded, again);
        ShowAdOrFree(isAdNeeded);
        GemPriceLabel.Show("refill.gems", AnimatedCurrencyDisplay.FormatNumber(SatietyRefills.ForGems.price));
        GemCountLabel.Show("refill.left_today", gems);
        if (again is { } rest)
            AdCountLabel.Show("refill.again", rest);
        else
            AdCountLabel.Show("refill.left_today", ads);
    }

    /// <param name="areTimed">They don't keep, and are eaten first.</param>
    public void ShowFood(int chocolates, bool areTimed, int preserved)
    {
        if (_food == (chocolates, areTimed, preserved))
            return;
        _food = (chocolates, areTimed, preserved);
        ChocolateCountLabel?.Show("refill.owned", AnimatedCurrencyDisplay.FormatNumber(chocolates));
        PreservedFoodCountLabel?.Show("refill.owned", AnimatedCurrencyDisplay.FormatNumber(preserved));
        if (
            FoodOf(ChocolateUseButton)?.food is { } shown
            && DataManager
                .Instance.ItemDB.GetItemByID((int)(areTimed ? ItemIDType.TimedChocolate : ItemIDType.Chocolate))
                ?.itemIcon
                is { } icon
        )
            shown.picture = icon;
    }

    /// <summary>Shows one of two buttons: for an advertisement, or for nothing.</summary>
    protected void ShowAdOrFree(bool isAdNeeded)
    {
        AdChargeButton.Object.IsOn = isAdNeeded;
        AdButtonVisual?.Object.IsOn = isAdNeeded;
        AdFreeChargeButton.Object.IsOn = !isAdNeeded;
        AdFreeButtonVisual?.Object.IsOn = !isAdNeeded;
    }

    /// <summary>Null for the pot.</summary>
    internal static RefillFood? FoodOf(Button? button) => button?.Object.GetInParents<RefillFood>();
}
