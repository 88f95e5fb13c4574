/// <summary>Tells how a change of the account has ended, or asks before one begins.</summary>
public sealed class AccountResultPopup : ConfirmPopupUI
{
    /// <summary>The message stays until he has read it.</summary>
    /// <param name="then">However he closes it.</param>
    public static void Tell(string message, Action? then)
    {
        AccountResultPopup popup = Popups.Get<AccountResultPopup>();
        // Nothing follows that he could mean by it.
        popup.cancelButton.Object.IsOn = then is not null;
        popup.SetConfirmButtonLabel("", "popup.yes");
        popup.SetDescriptionRaw(message);
        popup.Open(then, then);
    }
}
