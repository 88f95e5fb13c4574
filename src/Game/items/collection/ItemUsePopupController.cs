/*
 * Holds the chosen number and its limit for the use popup, and writes both into the view. Open
 * stores the callback, the step and an optional live counter. After that, taps set the number
 * through Choose, while changed item counts or chocolate batches renew the limit through
 * CountAgain. Both end in Refresh, which brings the number back into range and redraws. Confirm
 * counts once more before it calls back.
 */
using Engine;
using OutGame.Backend;

/// <summary>Lets the player choose how many of a thing he uses: only whole steps, and never more than he has.</summary>
public sealed class ItemUsePopupController : Component
{
    public required ItemUsePopupUI view;

    Action<int>? _onConfirmUse;
    Func<int>? _liveMaxProvider;
    int _maxQuantity,
        _currentQuantity,
        _quantityStep = 1;

    public Item? CurrentItem { get; private set; }

    /// <summary>The available number, cut to whole steps.</summary>
    public static int ResolveLiveMaxQuantity(int available, int quantityStep) =>
        Math.Max(0, available) / Math.Max(1, quantityStep) * Math.Max(1, quantityStep);

    /// <param name="liveMaxProvider">
    /// Returns how many there are now. Left out, <paramref name="maxQuantity"/> stays the limit.
    /// </param>
    public void Open(Item item, int maxQuantity, Action<int> onConfirmUse, int quantityStep, Func<int>? liveMaxProvider)
    {
        view.InitializeIfNeeded();
        CurrentItem = item;
        _onConfirmUse = onConfirmUse;
        _liveMaxProvider = liveMaxProvider;
        _quantityStep = Math.Max(1, quantityStep);
        // Starts with the most that can be used: 25 in steps of 10 gives 20. Here the limit is at
        // least one step, while CountAgain can bring it down to 0.
        _currentQuantity = _maxQuantity = Math.Max(_quantityStep, ResolveLiveMaxQuantity(maxQuantity, _quantityStep));
        view.thing.picture = item.itemIcon;
        view.titleText.WriteBy(() => EquipmentNames.Of(item));
        Refresh();
        view.Open();
    }

    protected override void Created()
    {
        view.minButton.Authored += () => Choose(_quantityStep);
        view.minusButton.Authored += () => Choose(_currentQuantity - _quantityStep);
        view.plusButton.Authored += () => Choose(_currentQuantity + _quantityStep);
        view.maxButton.Authored += () => Choose(_maxQuantity);
        view.cancelButton.Authored += view.Close;
        view.confirmButton.Authored += Confirm;
    }

    /// <summary>
    /// The limit follows changes only while this is enabled. Disabled has to remove the same
    /// handlers, or they would pile up with each opening.
    /// </summary>
    protected override void Enabled()
    {
        ItemManager.Instance.OnItemCountChanged += OnItemCountChanged;
        TimedChocolateService.Changed += CountAgain;
    }

    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= OnItemCountChanged;
        TimedChocolateService.Changed -= CountAgain;
    }

    void OnItemCountChanged(ItemIDType item, int count)
    {
        if (CurrentItem?.itemID == (int)item)
            CountAgain();
    }

    void CountAgain()
    {
        if (_liveMaxProvider is not { } count)
            return;
        _maxQuantity = ResolveLiveMaxQuantity(count(), _quantityStep);
        Refresh();
    }

    void Choose(int quantity)
    {
        _currentQuantity = quantity;
        Refresh();
    }

    void Refresh()
    {
        // The division drops the remainder: in steps of 10 with a limit of 20, 27 becomes 20 and 0
        // becomes 10. A limit below one step is handled apart, since Math.Clamp throws when its
        // minimum is above its maximum.
        _currentQuantity =
            _maxQuantity < _quantityStep
                ? 0
                : Math.Clamp(_currentQuantity / _quantityStep * _quantityStep, _quantityStep, _maxQuantity);
        view.quantityText.Value = AnimatedCurrencyDisplay.FormatNumber(_currentQuantity);
        // Chocolates are used from a single batch, so the count of all batches would be too high.
        int owned =
            _liveMaxProvider is not null && CurrentItem is { itemID: not (int)ItemIDType.TimedChocolate and var item }
                ? ItemManager.Instance.GetItemCount((ItemIDType)item)
                : _maxQuantity;
        // Can be more than the limit: with 25 owned in steps of 10, this says 25 while at most 20
        // can be chosen.
        view.ownedText.Show("UI_CurrentlyOwn_Name", owned);
        // With a single one there is nothing to choose.
        bool canChoose = _maxQuantity > _quantityStep;
        foreach (
            Button step in (ReadOnlySpan<Button>)[view.minButton, view.minusButton, view.plusButton, view.maxButton]
        )
            step.Object.IsOn = canChoose;
        if (_quantityStep > 1)
            view.mainText.Show("bag.in_steps", _quantityStep);
        else
            view.mainText.Show(canChoose ? "UI_InputItemQuantity_Info" : "bag.use_it");
        view.minButton.isPressable = view.minusButton.isPressable = _currentQuantity > _quantityStep;
        view.plusButton.isPressable = view.maxButton.isPressable = _currentQuantity < _maxQuantity;
        view.confirmButton.isPressable = _currentQuantity >= _quantityStep;
    }

    void Confirm()
    {
        // Kept aside because CountAgain may lower _currentQuantity. If 20 were chosen and only 10
        // are left, nothing is used, and the popup stays open with 10 for the player to confirm
        // anew.
        int wanted = _currentQuantity;
        CountAgain();
        if (wanted > _maxQuantity)
            return;
        view.Close();
        _onConfirmUse?.Invoke(wanted);
    }
}
