/*
 * Lets the player pick a number from one up to the owned count, and hands it to a callback on
 * confirming. PrepareAndOpen stores the callback and the limit, then Choose sets each new number
 * and the state of the buttons. Nothing is removed here; that is up to the callback.
 */
using Engine;

/// <summary>Asks how many of a thing the player wants to throw away.</summary>
public sealed class DestroyItemPopupUI : PopupUI
{
    public required Button minButton,
        minusButton,
        plusButton,
        maxButton,
        destroyConfirmButton;
    public required Text titleText,
        quantityText,
        ownedText;
    public required Image thing;

    Action<int>? _onConfirm;
    int _currentCount,
        _maxCount;

    /// <param name="maxQty">At least one.</param>
    public void PrepareAndOpen(Item item, int maxQty, Action<int> onConfirmDestroy)
    {
        InitializeIfNeeded();
        _onConfirm = onConfirmDestroy;
        _maxCount = maxQty;
        thing.picture = item.itemIcon;
        titleText.WriteBy(() => Game.Of<Texts>().Format("UI_DestroyItemFormat_Name", EquipmentNames.Of(item)));
        ownedText.Show("UI_CurrentlyOwn_Name", _maxCount);
        Choose(1);
        Open();
    }

    protected override void Created()
    {
        base.Created();
        minButton.Authored += () => Choose(1);
        minusButton.Authored += () => Choose(_currentCount - 1);
        plusButton.Authored += () => Choose(_currentCount + 1);
        maxButton.Authored += () => Choose(_maxCount);
        destroyConfirmButton.Authored += Confirm;
    }

    /// <summary>
    /// Takes the number as it is: the buttons keep it in range, since those that would leave it are
    /// switched off here. With a limit of 5, plus and max go off at 5; with a limit of 1, all four
    /// are off.
    /// </summary>
    void Choose(int count)
    {
        _currentCount = count;
        quantityText.Value = AnimatedCurrencyDisplay.FormatNumber(_currentCount);
        minButton.isPressable = minusButton.isPressable = _currentCount > 1;
        plusButton.isPressable = maxButton.isPressable = _currentCount < _maxCount;
    }

    void Confirm()
    {
        Close();
        _onConfirm?.Invoke(_currentCount);
    }
}
