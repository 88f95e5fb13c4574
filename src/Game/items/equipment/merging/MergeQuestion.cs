using Engine;

/// <summary>
/// Asks before a merge that costs phantasm stones, or uses up a piece that could have become as good itself.
/// </summary>
public sealed class MergeQuestion : PopupUI
{
    public required Text question,
        price,
        owned,
        source;
    public required Button confirmButton;

    /// <summary>The colour of a price that is too high.</summary>
    public required Color missing;

    Action? _confirmed;
    int _price;

    static int Owned => UserCurrencyManager.Instance.PhantasmStone;

    /// <param name="price">In phantasm stones; 0 for a merge that costs none.</param>
    public void Ask(string key, int price, Action confirmed) =>
        OpenWith(() =>
        {
            _price = price;
            _confirmed = confirmed;
            question.Show(key);
            Refresh(0);
        });

    protected override void Created()
    {
        base.Created();
        confirmButton.Authored += Confirm;
        confirmButton.Object.Need<LockedPress>().Tell(static () => ItemIDType.PhantasmStone);
    }

    protected override void Enabled()
    {
        base.Enabled();
        UserCurrencyManager.Instance.OnPhantasmStoneChanged += Refresh;
    }

    protected override void Disabled()
    {
        UserCurrencyManager.Instance.OnPhantasmStoneChanged -= Refresh;
        base.Disabled();
    }

    protected override void Dismissed() => _confirmed = null;

    void Refresh(int count)
    {
        price.Object.IsOn = owned.Object.IsOn = _price > 0;
        price.Value = "<sprite=icons/rune> " + AnimatedCurrencyDisplay.FormatNumber(_price);
        price.color = Owned < _price ? missing : null;
        owned.Show("UI_CurrentlyOwn_Name", Owned);
        confirmButton.isPressable = Owned >= _price;
        // Those who have enough know it.
        source.Object.IsOn = Owned < _price;
    }

    void Confirm()
    {
        Action? told = _confirmed;
        // Forgotten first, so that a second press while it closes does nothing.
        _confirmed = null;
        Close();
        told?.Invoke();
    }
}
