/// <summary>Asks before a player changes, leaves or ends his account. Nothing but an answer closes it.</summary>
public sealed class AccountDeletionConfirmPopup : ConfirmPopupUI;
