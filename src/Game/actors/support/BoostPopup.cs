using Engine;
using OutGame.Ads;

/// <summary>
/// Makes the hero faster for some minutes: a few times a day for nothing or an advertisement, and for gems.
/// </summary>
public sealed class BoostPopup : SatietyChargePopupUI
{
    const string Reason = "ActionSpeedBoost";

    /// <summary>Says what a boost does, or how long the present one lasts.</summary>
    public required Text about;

    /// <summary>Something is being watched or paid. Meanwhile no other boost can be taken.</summary>
    bool _isBusy;

    static Price Price => new(ItemIDType.StarGem, UserCurrencyManager.Rules.speedBoostPrice);

    protected override void Created()
    {
        base.Created();
        // Only one of these two is seen.
        foreach (Button button in new[] { AdChargeButton, AdFreeChargeButton })
            button.Clicked += () => TakeFree().Watch("a boost for an advertisement");
        GemChargeButton.Clicked += () => Buy().Watch("a boost for gems");
        CloseButton.Clicked += Close;
    }

    protected override void Enabled()
    {
        base.Enabled();
        ActionSpeedBoostManager.OnBoostStateChanged += Prepare;
        ActionSpeedBoostManager.BeginPaidBoost();
        Prepare();
    }

    protected override void Disabled()
    {
        ActionSpeedBoostManager.OnBoostStateChanged -= Prepare;
        base.Disabled();
    }

    static void Tell(string message) => SystemMessages.Refuse(message, SystemMessages.ShortSeconds);

    void Prepare()
    {
        ShowAdOrFree();
        bool canWatch = !_isBusy && ActionSpeedBoostManager.CanPurchaseAdBoost();
        AdChargeButton.isPressable = canWatch;
        AdFreeChargeButton.isPressable = canWatch;
        GemChargeButton.isPressable = !_isBusy && ActionSpeedBoostManager.CanPurchaseGemBoost();
        GemPriceLabel.Show("refill.gems", AnimatedCurrencyDisplay.FormatNumber(Price.Amount));
        if (ActionSpeedBoostManager.IsBoostActive())
            about.Show("boost.lasts", ActionSpeedBoostManager.GetRemainingTimeText());
        else
            about.Show("boost.about");
        AdCountLabel.Value = ActionSpeedBoostManager.GetAdDailyUseCountText();
        GemCountLabel.Value = ActionSpeedBoostManager.GetGemDailyUseCountText();
    }

    void SetBusy(bool isBusy)
    {
        _isBusy = isBusy;
        if (IsAlive)
            Prepare();
    }

    /// <summary>Where there are advertisements, the player watches one for the free boost.</summary>
    async Task TakeFree()
    {
        if (RefusesAd())
            return;
        SetBusy(true);
        try
        {
            if (await AdsManager.Earn(AdPlacement.SatietyCharge))
                Begin();
        }
        finally
        {
            SetBusy(false);
        }
    }

    /// <summary>True when today's free boosts are used up. The player is told so.</summary>
    static bool RefusesAd()
    {
        if (ActionSpeedBoostManager.CanUseAdBoost())
            return false;
        Tell("boost_ad_daily_limit_reached");
        return true;
    }

    static void Begin()
    {
        if (!ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad))
            Tell("boost_ad_apply_failed");
    }

    async Task Buy()
    {
        if (!ActionSpeedBoostManager.CanUseGemBoost())
        {
            Tell("boost_gem_daily_limit_reached");
            Prepare();
            return;
        }
        SetBusy(true);
        try
        {
            await PayAndBegin();
        }
        finally
        {
            SetBusy(false);
        }
    }

    async Task PayAndBegin()
    {
        if (!await Price.CanBePaid(() => IsAlive, isUnheard: CurrencyPurse.IsUnheard(Price, Reason)))
            return;
        // Another boost may have begun meanwhile.
        if (!ActionSpeedBoostManager.CanPurchaseGemBoost())
        {
            Tell("boost_gem_purchase_failed_retry");
            return;
        }
        if (!await UserCurrencyManager.Instance.Currencies.Spend(Price, Reason))
            return;
        if (ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Gem))
            return;
        ActionSpeedBoostManager.KeepPaidBoost();
        Tell("boost_gem_kept");
    }
}
