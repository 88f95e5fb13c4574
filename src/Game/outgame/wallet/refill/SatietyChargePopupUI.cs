using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Ways to fill up for the next run. <see cref="BoostPopup"/> is laid out alike, and has only some of these parts.
/// </summary>
public class SatietyChargePopupUI : PopupUI
{
    const float HopSeconds = 0.3f,
        HopHeight = 160,
        GrowSeconds = 0.4f;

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

    /// <summary>Tells how much satiety the run costs that the player has asked for.</summary>
    public Text? need;

    /// <summary>The steam over the pot, as long as something is in it.</summary>
    public Image? steam;
    public FigureImage? zeriz;

    /// <summary>The food that flies into the gauge.</summary>
    public Image? bite;
    public SatietyGauge? gauge;
    public Picture? stew;

    (int Ads, int Gems, bool IsAdNeeded, TimeLeft? Again)? _offers;
    (int Chocolates, bool AreTimed, int Preserved)? _food;

    public override void GoBack() => CloseButton.Press();

    public void ShowPrice(int? price)
    {
        if (need is null)
            return;
        need.Object.IsOn = price is not null;
        need.Show("refill.need", price);
    }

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
        if (steam is not null)
            steam.IsOn = ads > 0;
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

    public void ShowGains(int ofPot, int ofGems, int ofChocolate, int ofPreservedFood)
    {
        FoodOf(GemChargeButton)?.gain.Show("refill.gain", ofGems);
        FoodOf(ChocolateUseButton)?.gain.Show("refill.gain", ofChocolate);
        FoodOf(PreservedFoodUseButton)?.gain.Show("refill.gain", ofPreservedFood);
        AdChargeButton.Object.NeedInChildren<Text>().Show("refill.watch", ofPot);
        AdFreeChargeButton.Object.NeedInChildren<Text>().Show("refill.eat_free", ofPot);
    }

    /// <summary>Shows the food flying into the gauge, before the popup closes.</summary>
    /// <param name="from">Null for the pot.</param>
    public IEnumerator Co_Eat(RefillFood? from)
    {
        zeriz?.Play("cheer");
        Image? food = from?.food;
        if (
            bite?.Object.Get<Box>() is { } flying
            && gauge?.Object.Get<Box>() is { } into
            && (food ?? steam)?.Object.Get<Box>() is { } place
        )
        {
            bite.picture = food?.picture ?? stew;
            bite.Object.IsOn = true;
            flying.Shift = default;
            Game.Screens.Layout();
            Vector2 rest = flying.AreaOnCanvas.Middle,
                start = place.AreaOnCanvas.Middle - rest,
                end = into.AreaOnCanvas.Middle - rest;
            flying.Shift = start;
            yield return Game
                .Tweens.Run(bite, HopSeconds, part =>
                    flying.Shift = Vector2.Lerp(start, end, part) + new Vector2(0, 4 * HopHeight * part * (1 - part))
                )
                .With(Ease.Linear);
            bite.Object.IsOn = false;
        }
        yield return Wait.RealSeconds(GrowSeconds);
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
