/// <summary>
/// Asks before a player changes, leaves or ends his account, or moves his rewards to another time zone. Nothing but an
/// answer closes it.
/// </summary>
public sealed class AccountDeletionConfirmPopup : ConfirmPopupUI;
