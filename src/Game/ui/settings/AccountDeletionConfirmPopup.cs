/// <summary>Asks before an account goes. Nothing but an answer closes it.</summary>
public sealed class AccountDeletionConfirmPopup : ConfirmPopupUI;
