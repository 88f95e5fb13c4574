/// <summary>
/// Asks whether the missing points shall be bought. See <see cref="PurchaseConfirmPopupPassPointController"/>.
/// </summary>
public sealed class PurchaseConfirmPopupPassPointUI : PopupUI
{
    public PurchaseConfirmPopupPassPointController Controller => Object.Need<PurchaseConfirmPopupPassPointController>();
}
