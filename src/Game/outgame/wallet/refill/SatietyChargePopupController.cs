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
    const float FoodSeconds = 1;
    const string PreservedFood = "preservedFood",
        Reason = "satiety_charge_popup_use",
        Failed = "satiety_charge_failed",
        NoMore = "satiety_charge_daily_limit_or_error";

    public required SatietyChargePopupUI view;

    Action? _onChargeSucceeded;
    double _nextFoodRefresh;
    bool _chargeBusy,
        _isLeaving;
    int _charge,
        _timed;
    RefillFood? _waiting;

    public bool IsChargeInProgress => _chargeBusy || _isLeaving || TimedChocolateService.IsBusy;

    bool CanStartOtherCharge => !IsChargeInProgress && !TimedChocolateService.HasPendingRequest;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <param name="onChargeSucceeded">Null when nobody waits for it.</param>
    /// <param name="price">Of the run that was asked for; null when there is none.</param>
    public void Open(Action? onChargeSucceeded, int? price)
    {
        _onChargeSucceeded = onChargeSucceeded;
        view.ShowPrice(price);
        UpdateUI();
        view.Open();
    }

    protected override void Created()
    {
        view.AdChargeButton.Clicked += OnAdChargeClicked;
        view.AdFreeChargeButton.Clicked += OnAdFreeChargeClicked;
        view.GemChargeButton.Clicked += () => OnGemChargeClicked().Watch("a refill for gems");
        if (view.ChocolateUseButton is { } chocolate)
            chocolate.Clicked += () => OnChocolateUseClicked().Watch("eating a chocolate");
        if (view.PreservedFoodUseButton is { } preserved)
            preserved.Clicked += OnPreservedFoodUseClicked;
        view.CloseButton.Clicked += OnCloseClicked;
        view.ShowGains(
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
        // Who has become a member needs no advertisement any more.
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

    /// <summary>Chocolates end while the popup is open.</summary>
    protected override void Update()
    {
        if (!Clock.IsRealOver(_nextFoodRefresh))
            return;
        _nextFoodRefresh = Clock.RealTime + FoodSeconds;
        if (TimedChocolateService.Count != _timed)
            UpdateFoodItemUI();
    }

    void LookForChocolates()
    {
        if (!_chargeBusy)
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
        bool canCharge = CanStartOtherCharge,
            isAdNeeded = ShopManager.Ads is not null;
        Offer(view.AdChargeButton, Purse.CanAdCharge(), canCharge);
        Offer(view.AdFreeChargeButton, Purse.CanAdCharge(), canCharge);
        Offer(view.GemChargeButton, Purse.CanGemCharge(), canCharge);
        view.ShowOffers(Purse.Refills.AdsLeft, Purse.Refills.GemsLeft, isAdNeeded);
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

    /// <param name="pressed">Where the player waits for the server.</param>
    bool TryBeginCharge(bool isChocolate, Button? pressed = null)
    {
        if (IsChargeInProgress || !isChocolate && TimedChocolateService.HasPendingRequest)
            return false;
        _chargeBusy = true;
        _waiting = SatietyChargePopupUI.FoodOf(pressed);
        _waiting?.IsWaiting = true;
        _charge++;
        UpdateUI();
        return true;
    }

    void EndCharge()
    {
        _chargeBusy = false;
        _waiting?.IsWaiting = false;
        if (IsActive)
            UpdateUI();
    }

    void OnAdChargeClicked()
    {
        if (!Purse.CanAdCharge())
            return;
        if (ShopManager.Ads is not { } ads)
        {
            OnAdFreeChargeClicked();
            return;
        }
        if (!TryBeginCharge(isChocolate: false))
            return;
        int charge = _charge;
        bool isRewarded = false;
        ads.ShowRewardedAd(
            AdPlacement.SatietyCharge,
            () =>
            {
                if (!IsStill(charge) || isRewarded)
                    return;
                isRewarded = true;
                EatForAd();
            },
            () =>
            {
                if (!IsStill(charge))
                    return;
                Tell("ad_load_failed");
                EndCharge();
            },
            () =>
            {
                if (IsStill(charge) && !isRewarded)
                    EndCharge();
            }
        );
    }

    bool IsStill(int charge) => _chargeBusy && charge == _charge && IsAlive;

    void OnAdFreeChargeClicked()
    {
        if (Purse.CanAdCharge() && TryBeginCharge(isChocolate: false))
            EatForAd();
    }

    void EatForAd()
    {
        if (Purse.Refills.TryFillForAd(SatietyRefills.ForAd.gives))
            CompleteChargeSuccess(null);
        else
            Tell(NoMore);
        EndCharge();
    }

    async Task OnGemChargeClicked()
    {
        if (!CanStartOtherCharge)
            return;
        if (!Purse.CanGemCharge())
        {
            Tell("satiety_charge_gem_limit_reached");
            return;
        }
        int price = SatietyRefills.ForGems.price;
        if (Purse.StarGem < price && !RewardSettlement.HasPendingSettlement("StarGem"))
        {
            PopupCanvasManager.Instance.OpenShopWithCurrencyTab();
            return;
        }
        if (!TryBeginCharge(isChocolate: false, view.GemChargeButton))
            return;
        int charge = _charge;
        try
        {
            // Gems that he has just been given may still be on their way.
            bool isFilled =
                await RewardSettlement.EnsureSpendableAsync(
                    "StarGem",
                    price,
                    () => Purse.StarGem,
                    () => IsStill(charge)
                ) == RewardSettlement.SpendGate.Proceed
                && await Purse.TryGemChargeSatietyWithServerAsync(
                    price,
                    SatietyRefills.ForGems.gives,
                    showLoading: false
                );
            if (isFilled)
                CompleteChargeSuccess(view.GemChargeButton);
            else
                Tell(Failed);
        }
        finally
        {
            EndCharge();
        }
    }

    async Task OnChocolateUseClicked()
    {
        if (!TryBeginCharge(isChocolate: true, view.ChocolateUseButton))
            return;
        try
        {
            if (
                await TimedChocolateService.UseAsync(
                    1,
                    TimedChocolateService.ActiveBatches.FirstOrDefault()?.batchId,
                    discard: false
                )
            )
                CompleteChargeSuccess(view.ChocolateUseButton);
            else
            {
                Tell(Failed);
                await TimedChocolateService.RefreshAsync();
            }
        }
        finally
        {
            EndCharge();
        }
    }

    void OnPreservedFoodUseClicked()
    {
        if (!TryBeginCharge(isChocolate: false))
            return;
        if (TryEatPreservedFood())
            CompleteChargeSuccess(view.PreservedFoodUseButton);
        else
            Tell(Failed);
        EndCharge();
    }

    /// <summary>At once; the server learns of both halves later.</summary>
    static bool TryEatPreservedFood()
    {
        ItemManager bag = ItemManager.Instance;
        if (!bag.TryAdjustPersistentCurrencyLocalFirst(PreservedFood, -1, Reason, null))
            return false;
        if (Purse.TryAddSatietyLocalFirst(SatietyRefills.ForPreservedFood.gives, SatietyRefills.PreservedFood))
            return true;
        bag.TryAdjustPersistentCurrencyLocalFirst(PreservedFood, 1, Reason + "_rollback", null);
        return false;
    }

    /// <param name="from">Where the food lies; null for the pot.</param>
    void CompleteChargeSuccess(Button? from)
    {
        Action? then = _onChargeSucceeded;
        _onChargeSucceeded = null;
        Sfx.PlayUI(SfxId.Item_Carrot_Pickup);
        _isLeaving = true;
        // It goes on when the popup is closed by something else meanwhile.
        PopupCanvasManager.Instance.Run(Co_Leave(from, then));
    }

    IEnumerator Co_Leave(Button? from, Action? then)
    {
        try
        {
            yield return Routine.Guarded(view.Co_Eat(from), static problem =>
                Log.Error("[refill] the food could not be shown", problem)
            );
            UIManager.Instance.CloseSpecificPopup(view);
            while (view is { IsAlive: true, Object.IsActive: true })
                yield return null;
        }
        finally
        {
            _isLeaving = false;
        }
        then?.Invoke();
    }

    void OnCloseClicked()
    {
        if (IsChargeInProgress)
            return;
        _onChargeSucceeded = null;
        view.Close();
    }

    // In front of the popup, which would hide it in the world.
    static void Tell(string message) =>
        PopupCanvasManager.Instance.ShowSystemMessage(message, SystemMessages.ShortSeconds);
}
