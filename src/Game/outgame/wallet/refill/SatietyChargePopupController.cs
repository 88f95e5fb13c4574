using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Ads;
using OutGame.Backend;

/// <summary>
/// Fills up for the next run, in five ways. Whoever asked for it hears of it once, after the popup has closed. Nothing
/// else can be eaten while something is on its way, and a chocolate that the server never answered goes before all
/// others.
/// </summary>
public sealed class SatietyChargePopupController : Component
{
    const float LookSeconds = 1;
    const string Failed = "satiety_charge_failed";

    public required SatietyChargePopupUI view;
    public required RefillMeal meal;

    Action? _onChargeSucceeded;
    double _nextLook;
    int _timed;

    /// <summary>True from the press until the popup has closed, or nothing came of the press.</summary>
    bool _isFilling;

    public bool IsChargeInProgress => _isFilling || TimedChocolateService.IsBusy;

    bool CanStartOtherCharge => !IsChargeInProgress && !TimedChocolateService.HasPendingRequest;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <param name="onChargeSucceeded">Null when nobody waits for it.</param>
    /// <param name="price">The price of the run that the player has asked for; null without one.</param>
    public void Open(Action? onChargeSucceeded, int? price)
    {
        _onChargeSucceeded = onChargeSucceeded;
        meal.ShowPrice(price);
        UpdateUI();
        view.Open();
    }

    protected override void Created()
    {
        Serve(view.AdChargeButton, EatFromPot);
        Serve(view.AdFreeChargeButton, EatFromPot);
        Serve(view.GemChargeButton, BuyForGems);
        Serve(view.ChocolateUseButton, EatChocolate);
        Serve(view.PreservedFoodUseButton, EatPreservedFood);
        view.CloseButton.Clicked += OnCloseClicked;
        meal.ShowGains(
            SatietyRefills.ForAd.gives,
            SatietyRefills.ForGems.gives,
            UserCurrencyManager.Rules.stamina.ofChocolate,
            SatietyRefills.ForPreservedFood.gives
        );
    }

    protected override void Enabled()
    {
        TimedChocolateService.Changed += UpdateUI;
        UserCurrencyManager.Instance.OnSatietyChanged += Refresh;
        ItemManager.Instance.OnItemCountChanged += Refresh;
        ShopManager shop = ShopManager.Instance;
        shop.OnShopDataRefreshed += UpdateUI;
        // A player who has become a member needs no advertisement any more.
        shop.SyncMembershipFromCloudAsync(force: false).Watch("reading the memberships");
        Game.Application.Resumed += LookForChocolates;
        LookForChocolates();
    }

    protected override void Disabled()
    {
        TimedChocolateService.Changed -= UpdateUI;
        UserCurrencyManager.Instance.OnSatietyChanged -= Refresh;
        ItemManager.Instance.OnItemCountChanged -= Refresh;
        ShopManager.Instance.OnShopDataRefreshed -= UpdateUI;
        Game.Application.Resumed -= LookForChocolates;
    }

    /// <summary>While the popup is open, chocolates end and the time until the next meal runs.</summary>
    protected override void Update()
    {
        if (!Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + LookSeconds;
        if (TimedChocolateService.Count != _timed)
            UpdateFoodItemUI();
        ShowOffers();
    }

    void Serve(Button? button, Func<Task<bool>> eat)
    {
        if (button is not null)
            button.Clicked += () => Fill(button, eat).Watch("filling up");
    }

    void LookForChocolates()
    {
        if (!_isFilling)
            TimedChocolateService.RefreshAsync().Watch("asking for chocolates");
    }

    void Refresh(int points) => UpdateUI();

    void Refresh(ItemIDType item, int count)
    {
        if (item is ItemIDType.PreservedFood or ItemIDType.Chocolate)
            UpdateUI();
    }

    void UpdateUI()
    {
        view.CloseButton.isPressable = !IsChargeInProgress;
        UpdateFoodItemUI();
        bool canCharge = CanStartOtherCharge;
        Offer(view.AdChargeButton, Purse.CanAdCharge(), canCharge);
        Offer(view.AdFreeChargeButton, Purse.CanAdCharge(), canCharge);
        Offer(view.GemChargeButton, Purse.CanGemCharge(), canCharge);
        ShowOffers();
    }

    void ShowOffers()
    {
        int ads = Purse.Refills.AdsLeft;
        view.ShowOffers(ads, Purse.Refills.GemsLeft, isAdNeeded: ShopManager.Ads is not null);
        meal.steam.IsOn = ads > 0;
    }

    void UpdateFoodItemUI()
    {
        _timed = TimedChocolateService.Count;
        int chocolates = _timed > 0 ? _timed : CountOf(ItemIDType.Chocolate),
            preserved = CountOf(ItemIDType.PreservedFood);
        view.ShowFood(chocolates, _timed > 0, preserved);
        Offer(view.ChocolateUseButton, chocolates > 0, !IsChargeInProgress);
        Offer(view.PreservedFoodUseButton, preserved > 0, CanStartOtherCharge);
    }

    static int CountOf(ItemIDType food) => ItemManager.Instance.GetItemCount(food);

    static void Offer(Button? button, bool isThere, bool canStart)
    {
        button?.isPressable = isThere && canStart;
        SatietyChargePopupUI.FoodOf(button)?.IsThere = isThere;
    }

    /// <summary>One meal at a time. After it the popup closes, or he may choose again.</summary>
    /// <param name="from">Where the player waits for it.</param>
    /// <param name="eat">False when nothing was filled. Then he has been told why.</param>
    async Task Fill(Button from, Func<Task<bool>> eat)
    {
        if (from == view.ChocolateUseButton ? IsChargeInProgress : !CanStartOtherCharge)
            return;
        RefillFood? food = SatietyChargePopupUI.FoodOf(from);
        _isFilling = true;
        food?.IsWaiting = true;
        UpdateUI();
        bool isFull = false;
        try
        {
            isFull = await eat();
        }
        finally
        {
            food?.IsWaiting = false;
            if (isFull)
                Leave(food);
            else
                _isFilling = false;
            if (IsActive)
                UpdateUI();
        }
    }

    /// <param name="food">Null for the pot.</param>
    void Leave(RefillFood? food)
    {
        Action? then = _onChargeSucceeded;
        _onChargeSucceeded = null;
        Sfx.PlayUI(SfxId.Item_Carrot_Pickup);
        // The hub runs this, so that it goes on even when something else closes the popup meanwhile.
        PopupCanvasManager.Instance.Run(Co_Leave(food, then));
    }

    IEnumerator Co_Leave(RefillFood? food, Action? then)
    {
        try
        {
            yield return Routine.Guarded(meal.Co_Eat(food), static problem =>
                Log.Error("[refill] the food could not be shown", problem)
            );
            UIManager.Instance.CloseSpecificPopup(view);
            while (view is { IsAlive: true, Object.IsActive: true })
                yield return null;
        }
        finally
        {
            _isFilling = false;
        }
        then?.Invoke();
    }

    // The ways to fill up.

    static async Task<bool> EatFromPot()
    {
        AdEnd end = ShopManager.Ads is { } ads ? await ads.ShowRewardedAd(AdPlacement.SatietyCharge) : AdEnd.Rewarded;
        return end switch
        {
            AdEnd.Failed => Tell("ad_load_failed"),
            AdEnd.LeftEarly => false,
            _ => Purse.Refills.TryFillForAd(SatietyRefills.ForAd.gives) || Tell("satiety_charge_daily_limit_or_error"),
        };
    }

    async Task<bool> BuyForGems()
    {
        if (!Purse.CanGemCharge())
            return Tell("satiety_charge_gem_limit_reached");
        int price = SatietyRefills.ForGems.price;
        // Gems that he has just been given may still be on their way.
        RewardSettlement.SpendGate gate = await RewardSettlement.EnsureSpendableAsync(
            "StarGem",
            price,
            () => Purse.StarGem,
            () => IsAlive
        );
        if (gate == RewardSettlement.SpendGate.Shortage)
            PopupCanvasManager.Instance.OpenShopWithCurrencyTab();
        else if (gate == RewardSettlement.SpendGate.RetryLater)
            Tell(Failed);
        if (gate != RewardSettlement.SpendGate.Proceed)
            return false;
        int gives = SatietyRefills.ForGems.gives;
        bool isFilled = await Purse.TryGemChargeSatietyWithServerAsync(price, gives, showLoading: false);
        return isFilled || Tell(Failed);
    }

    static async Task<bool> EatChocolate()
    {
        string? first = TimedChocolateService.ActiveBatches.FirstOrDefault()?.batchId;
        bool isEaten = await TimedChocolateService.UseAsync(1, first, discard: false);
        if (isEaten)
            return true;
        Tell(Failed);
        await TimedChocolateService.RefreshAsync();
        return false;
    }

    static Task<bool> EatPreservedFood() =>
        Task.FromResult(SatietyRefills.TryEatPreservedFood(1, "satiety_charge_popup_use") || Tell(Failed));

    void OnCloseClicked()
    {
        if (IsChargeInProgress)
            return;
        _onChargeSucceeded = null;
        view.Close();
    }

    /// <summary>Shows a message in front of the popup, which would hide it in the world.</summary>
    /// <returns>False, for whoever ends with it.</returns>
    static bool Tell(string message)
    {
        PopupCanvasManager.Instance.ShowSystemMessage(message, SystemMessages.ShortSeconds);
        return false;
    }
}
