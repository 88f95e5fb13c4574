/// <summary>Tells how a change of the account has ended, or asks before one begins.</summary>
public sealed class AccountResultPopup : ConfirmPopupUI;
