/// <summary>
/// Asks whether the player wants to buy the missing points. See <see cref="PurchaseConfirmPopupPassPointController"/>.
/// </summary>
public sealed class PurchaseConfirmPopupPassPointUI : PopupUI
{
    public PurchaseConfirmPopupPassPointController Controller => Object.Need<PurchaseConfirmPopupPassPointController>();
}
