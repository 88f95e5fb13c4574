using Engine;

/// <summary>Whoever turns back from the board of a raid may have meant the board, the fight or the way home.</summary>
public sealed class RaidLeavePopup : ConfirmPopupUI
{
    public required Button giveUpButton;

    Action? _onGiveUp;

    /// <param name="hasPaid">His key doesn't come back, wherever he goes.</param>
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

    protected override void Disabled()
    {
        base.Disabled();
        _onGiveUp = null;
    }

    void GiveUp()
    {
        // Forgotten first, as with the other answers.
        Action? told = _onGiveUp;
        _onGiveUp = null;
        if (told is null)
            return;
        Close();
        told();
    }
}
