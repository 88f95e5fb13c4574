using Engine;

/// <summary>Asks a player who closes the board of blessings whether he wants to stay, to fight or to go home.</summary>
public sealed class RaidLeavePopup : ConfirmPopupUI
{
    public required Button giveUpButton;

    Action? _onGiveUp;

    /// <param name="hasPaid">Whether to say that the key won't be given back.</param>
    public void Ask(bool hasPaid, Action fight, Action giveUp)
    {
        SetDescription(UiLocalizationHelper.OxStringTable, hasPaid ? "raid.leave_message" : "raid.leave_practice");
        _onGiveUp = giveUp;
        Open(fight, null);
    }

    protected override void Created()
    {
        base.Created();
        giveUpButton.Clicked += GiveUp;
    }

    protected override void Dismissed()
    {
        base.Dismissed();
        _onGiveUp = null;
    }

    void GiveUp()
    {
        // Taken out before closing, which clears it.
        Action? told = _onGiveUp;
        _onGiveUp = null;
        if (told is null)
            return;
        Close();
        told();
    }
}
