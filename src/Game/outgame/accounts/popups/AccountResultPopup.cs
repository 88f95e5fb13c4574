/// <summary>Tells how a change of the account has ended, or asks before one begins.</summary>
public sealed class AccountResultPopup : ConfirmPopupUI
{
    /// <summary>The message stays until the player closes it.</summary>
    /// <param name="then">Called however the player closes the message; null when nothing follows.</param>
    public static void Tell(string message, Action? then)
    {
        AccountResultPopup popup = Popups.Get<AccountResultPopup>();
        // When nothing follows, there is nothing to cancel.
        popup.cancelButton.Object.IsOn = then is not null;
        popup.SetConfirmButtonLabel("", "popup.yes");
        popup.SetDescriptionRaw(message);
        popup.Open(then, then);
    }
}
