using Engine;

/// <summary>Asks before a name is paid for.</summary>
public sealed class NameEditConfirmPopup : PopupUI
{
    public required Text nameText,
        costAmountText;
    public required PayButton confirmButton;
    public required Button cancelButton;

    public override Button? WayBackForKeys => cancelButton;

    /// <summary>Null if this screen is opened alone, as a designer does to look at it.</summary>
    NameEditSubPopup? _owner;
    string _pendingDisplayName = "";

    public void OpenForDisplayNameChange(NameEditSubPopup owner, string pendingDisplayName)
    {
        _owner = owner;
        _pendingDisplayName = pendingDisplayName;
        Open();
    }

    /// <summary>Stays open while the server is paid.</summary>
    public override void Close()
    {
        if (!confirmButton.IsWaiting)
            base.Close();
    }

    protected override void Created()
    {
        base.Created();
        cancelButton.Authored += Close;
        confirmButton.WhenPressed(Confirm);
    }

    protected override void OnOpen()
    {
        DisplayNameFontApplicator.SetDisplayNameText(nameText, _pendingDisplayName);
        costAmountText.Value = AnimatedCurrencyDisplay.FormatNumber(NameChange.Price);
    }

    async Task Confirm()
    {
        if (_owner is not { } owner)
            return;
        bool isTaken = await owner.TrySubmitDisplayNameChangeAsync(_pendingDisplayName);
        if (!IsAlive || !IsOpen)
            return;
        base.Close();
        if (isTaken)
            owner.Close();
    }
}
