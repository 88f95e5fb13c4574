using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Ads;
using OutGame.Backend;

/// <summary>
/// Controls the popup in which the player refills his satiety. A successful refill closes it, and only then the caller
/// that has opened it is told. Only one refill can run at a time. If the server has never answered for a chocolate,
/// only the button for chocolate works until that is settled.
/// </summary>
public sealed class SatietyChargePopupController : Component
{
    /// <summary>How often to update what changes by itself while the popup is open.</summary>
    const float LookSeconds = 1;
    const string Failed = "satiety_charge_failed";

    public required SatietyChargePopupUI view;
    public required RefillMeal meal;

    Action? _onChargeSucceeded;
    double _nextLook;

    /// <summary>The shown number of chocolates that expire.</summary>
    int _timed;

    /// <summary>
    /// True from the press of a button until the refill has failed, or the popup has closed after it.
    /// </summary>
    bool _isFilling;

    public bool IsChargeInProgress => _isFilling || TimedChocolateService.IsBusy;

    bool CanStartOtherCharge => !IsChargeInProgress && !TimedChocolateService.HasPendingRequest;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <param name="onChargeSucceeded">Called after a successful refill, once the popup has closed.</param>
    /// <param name="price">What the run costs that the player wants to begin; null if he just wants to eat.</param>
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
        // The player may have become a member, and then he doesn't need advertisements any more.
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

    /// <summary>
    /// Chocolates may expire while the popup is open, and the time until the next free meal runs down.
    /// </summary>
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

    /// <summary>Runs one refill. If it succeeds, the popup closes; otherwise the player can choose again.</summary>
    /// <param name="from">The button that was pressed.</param>
    /// <param name="eat">Refills. If it returns false, it has already shown any message about that.</param>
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
        // PopupCanvasManager runs this, so that it goes on even if something else closes the popup meanwhile.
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

    // The ways to refill.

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
        // Gems that the player has just been given may not be counted yet.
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

    /// <summary>Shows a message in front of the popup.</summary>
    /// <returns>Always false, so that a failed refill can end with it.</returns>
    static bool Tell(string message)
    {
        PopupCanvasManager.Instance.ShowSystemMessage(message, SystemMessages.ShortSeconds);
        return false;
    }
}
