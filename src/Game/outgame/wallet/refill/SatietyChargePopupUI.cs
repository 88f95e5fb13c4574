using Engine;

/// <summary>
/// The popup in which the player refills his satiety. <see cref="BoostPopup"/> has the same layout, but only some of
/// these parts.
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

    /// <summary>
    /// The buttons and counts of the two foods that only the refill popup offers. <see cref="RefillMeal"/> knows the
    /// same ones and fills them.
    /// </summary>
    public Button? ChocolateUseButton,
        PreservedFoodUseButton;
    public Text? ChocolateCountLabel,
        PreservedFoodCountLabel;

    /// <summary>For screens that have more around the two buttons of the pot. Ours have nothing there.</summary>
    public Box? AdButtonVisual,
        AdFreeButtonVisual;

    /// <summary>Not used, since that button is always shown.</summary>
    public Box? GemButtonVisual;

    /// <summary>What is shown, so that texts are only written when something has changed.</summary>
    (int Ads, int Gems, bool IsAdNeeded, TimeLeft? Again)? _offers;

    public override void GoBack() => CloseButton.Press();

    /// <param name="ads">How many more times the player can eat from the pot today.</param>
    /// <param name="gems">How many more times he can refill for gems today.</param>
    /// <param name="isAdNeeded">Whether he has to watch an advertisement to eat from the pot.</param>
    public void ShowOffers(int ads, int gems, bool isAdNeeded)
    {
        // If the pot is empty for today, the popup shows the time until tomorrow.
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

    /// <summary>Shows one of the two buttons of the pot: with an advertisement, or free.</summary>
    protected void ShowAdOrFree(bool isAdNeeded)
    {
        AdChargeButton.Object.IsOn = isAdNeeded;
        AdButtonVisual?.Object.IsOn = isAdNeeded;
        AdFreeChargeButton.Object.IsOn = !isAdNeeded;
        AdFreeButtonVisual?.Object.IsOn = !isAdNeeded;
    }
}
