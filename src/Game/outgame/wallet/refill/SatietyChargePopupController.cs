using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// Controls the popup in which the player refills his satiety. A successful refill closes it, and only then the caller
/// that has opened it is told. Only one refill can run at a time. If the server has never answered for a chocolate,
/// only the button for chocolate works until that is settled. <see cref="UpdateUI"/> locks the buttons accordingly.
/// </summary>
public sealed class SatietyChargePopupController : Component
{
    /// <summary>How often to update what changes by itself while the popup is open.</summary>
    const float LookSeconds = 1;

    public required SatietyChargePopupUI view;
    public required RefillMeal meal;

    Action? _onChargeSucceeded;
    double _nextLook;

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
        Serve(view.AdChargeButton, RefillWays.EatFromPot);
        Serve(view.AdFreeChargeButton, RefillWays.EatFromPot);
        Serve(view.GemChargeButton, () => RefillWays.BuyForGems(() => IsAlive));
        Serve(meal.chocolate.take, RefillWays.EatChocolate);
        Serve(meal.preserved.take, RefillWays.EatPreservedFood);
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
        shop.Members.Changed += UpdateUI;
        // The player may have become a member, and then he doesn't need advertisements any more.
        shop.Members.Read(force: false).Watch("reading the memberships");
        Game.Application.Resumed += LookForChocolates;
        LookForChocolates();
    }

    protected override void Disabled()
    {
        TimedChocolateService.Changed -= UpdateUI;
        UserCurrencyManager.Instance.OnSatietyChanged -= Refresh;
        ItemManager.Instance.OnItemCountChanged -= Refresh;
        ShopManager.Instance.Members.Changed -= UpdateUI;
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
        UpdateFoodItemUI();
        ShowOffers();
    }

    void Serve(Button button, Func<Task<bool>> eat) => button.Clicked += () => Fill(button, eat).Watch("filling up");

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
        Offer(view.AdChargeButton, Purse.Refills.AdsLeft > 0, canCharge);
        Offer(view.AdFreeChargeButton, Purse.Refills.AdsLeft > 0, canCharge);
        Offer(view.GemChargeButton, Purse.Refills.GemsLeft > 0, canCharge);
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
        int timed = TimedChocolateService.Count,
            chocolates = timed > 0 ? timed : CountOf(ItemIDType.Chocolate),
            preserved = CountOf(ItemIDType.PreservedFood);
        meal.ShowFood(chocolates, timed > 0, preserved);
        Offer(meal.chocolate.take, chocolates > 0, !IsChargeInProgress);
        Offer(meal.preserved.take, preserved > 0, CanStartOtherCharge);
    }

    static int CountOf(ItemIDType food) => ItemManager.Instance.GetItemCount(food);

    static void Offer(Button button, bool isThere, bool canStart)
    {
        button.isPressable = isThere && canStart;
        FoodOf(button)?.ShowStock(isThere);
    }

    /// <summary>The food that the button belongs to. Null for the pot.</summary>
    static RefillFood? FoodOf(Button button) => button.Object.GetInParents<RefillFood>();

    /// <summary>Runs one refill. If it succeeds, the popup closes; otherwise the player can choose again.</summary>
    /// <param name="from">The button that was pressed.</param>
    /// <param name="eat">Refills. If it returns false, it has already shown any message about that.</param>
    async Task Fill(Button from, Func<Task<bool>> eat)
    {
        RefillFood? food = FoodOf(from);
        _isFilling = true;
        food?.ShowWaiting(true);
        UpdateUI();
        bool isFull = false;
        try
        {
            isFull = await eat();
        }
        finally
        {
            food?.ShowWaiting(false);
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
            while (view.Object.IsActive)
                yield return null;
        }
        finally
        {
            _isFilling = false;
        }
        then?.Invoke();
    }

    void OnCloseClicked()
    {
        _onChargeSucceeded = null;
        view.Close();
    }
}
