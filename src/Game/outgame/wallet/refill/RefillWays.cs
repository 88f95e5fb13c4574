using OutGame.Ads;
using OutGame.Backend;

/// <summary>
/// What the buttons of the refill popup do. Each method is true once the player has eaten. If it is false, it has
/// already shown any message about that.
/// </summary>
static class RefillWays
{
    const string Failed = "satiety_charge_failed";

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public static async Task<bool> EatFromPot() =>
        await AdsManager.Earn(AdPlacement.SatietyCharge)
        && (Purse.Refills.TryFillForAd(SatietyRefills.ForAd.gives) || Tell("satiety_charge_daily_limit_or_error"));

    /// <param name="isSameView">False once the popup is gone.</param>
    public static async Task<bool> BuyForGems(Func<bool> isSameView)
    {
        if (Purse.Refills.GemsLeft < 1)
            return Tell("satiety_charge_gem_limit_reached");
        int price = SatietyRefills.ForGems.price;
        if (!await new Price(ItemIDType.StarGem, price).CanBePaid(isSameView))
            return false;
        int gives = SatietyRefills.ForGems.gives;
        bool isFilled = await Purse.Refills.Buy(price, gives, showLoading: false);
        return isFilled || Tell(Failed);
    }

    public static async Task<bool> EatChocolate()
    {
        string? first = TimedChocolateService.ActiveBatches.FirstOrDefault()?.batchId;
        bool isEaten = await TimedChocolateService.UseAsync(1, first, discard: false);
        if (isEaten)
            return true;
        Tell(Failed);
        await TimedChocolateService.RefreshAsync();
        return false;
    }

    public static Task<bool> EatPreservedFood() =>
        Task.FromResult(SatietyRefills.TryEatPreservedFood(1, "satiety_charge_popup_use") || Tell(Failed));

    /// <summary>Shows a message in front of the popup.</summary>
    /// <returns>Always false, so that a failed refill can end with it.</returns>
    static bool Tell(string message)
    {
        SystemMessages.Refuse(message, SystemMessages.ShortSeconds);
        return false;
    }
}
