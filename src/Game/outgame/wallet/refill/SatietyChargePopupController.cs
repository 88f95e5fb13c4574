using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// Controls the popup in which the player refills his satiety, with whatever <see cref="RefillFood"/> lies in it. He
/// eats one thing at a time. That closes the popup, and only then the caller that has opened it is told.
/// </summary>
public sealed class SatietyChargePopupController : Component
{
    /// <summary>
    /// How often to update what changes by itself while the popup is open: chocolates expire, and the time until the
    /// next free meal runs down.
    /// </summary>
    const float LookSeconds = 1;

    public required SatietyChargePopupUI view;
    public required RefillMeal meal;

    readonly List<RefillFood> _foods = [];
    Action? _onChargeSucceeded;
    double _nextLook;

    /// <summary>
    /// True from the press of a button until the refill has failed, or the popup has closed after it.
    /// </summary>
    bool _isFilling;

    public bool IsChargeInProgress => _isFilling || TimedChocolateService.IsBusy;

    /// <param name="onChargeSucceeded">Called after a successful refill, once the popup has closed.</param>
    /// <param name="price">What the run costs that the player wants to begin; null if he just wants to eat.</param>
    public void Open(Action? onChargeSucceeded, int? price)
    {
        _onChargeSucceeded = onChargeSucceeded;
        meal.ShowPrice(price);
        view.Open();
    }

    protected override void Created()
    {
        Object.GetAllInChildren(_foods, alsoInactive: true);
        foreach (RefillFood food in _foods)
        foreach (Button button in food.Buttons)
            button.Clicked += () => Fill(food).Watch("filling up");
        view.CloseButton.Clicked += OnCloseClicked;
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
        UpdateUI();
    }

    protected override void Disabled()
    {
        TimedChocolateService.Changed -= UpdateUI;
        UserCurrencyManager.Instance.OnSatietyChanged -= Refresh;
        ItemManager.Instance.OnItemCountChanged -= Refresh;
        ShopManager.Instance.Members.Changed -= UpdateUI;
        Game.Application.Resumed -= LookForChocolates;
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextLook))
            UpdateUI();
    }

    void LookForChocolates()
    {
        if (!_isFilling)
            TimedChocolateService.RefreshAsync().Watch("asking for chocolates");
    }

    void Refresh(int points) => UpdateUI();

    void Refresh(ItemIDType item, int count) => UpdateUI();

    void UpdateUI()
    {
        _nextLook = Clock.RealTime + LookSeconds;
        // A chocolate whose answer was lost is asked for again by itself. Nobody has to wait here for that.
        view.CloseButton.isPressable = !_isFilling;
        view.ShowAdOrFree();
        foreach (RefillFood food in _foods)
            food.Show(IsChargeInProgress);
    }

    /// <summary>Lets the player eat. If that succeeds, the popup closes; otherwise he can choose again.</summary>
    async Task Fill(RefillFood food)
    {
        _isFilling = true;
        food.ShowWaiting(true);
        UpdateUI();
        bool isFull = false;
        try
        {
            isFull = await food.Eat();
        }
        finally
        {
            food.ShowWaiting(false);
            if (isFull)
                Leave(food);
            else
                _isFilling = false;
            if (IsActive)
                UpdateUI();
        }
    }

    void Leave(RefillFood eaten)
    {
        Action? then = _onChargeSucceeded;
        _onChargeSucceeded = null;
        Sfx.PlayUI(SfxId.Item_Carrot_Pickup);
        // PopupCanvasManager runs this, so that it goes on even if something else closes the popup meanwhile.
        PopupCanvasManager.Instance.Run(Co_Leave(eaten, then));
    }

    IEnumerator Co_Leave(RefillFood eaten, Action? then)
    {
        try
        {
            yield return Routine.Guarded(meal.Co_Eat(eaten), static problem =>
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
