/// <summary>
/// Asks whether the missing points shall be bought. See <see cref="PurchaseConfirmPopupPassPointController"/>.
/// </summary>
public sealed class PurchaseConfirmPopupPassPointUI : PopupUI
{
    // So its file says.
    public PurchaseConfirmPopupPassPointController Controller => Object.Get<PurchaseConfirmPopupPassPointController>()!;
}
