/// <summary>
/// Asks whether the special side shall be opened. See <see cref="PurchaseConfirmPopupBattlePassController"/>.
/// </summary>
public sealed class PurchaseConfirmPopupBattlePassUI : PopupUI
{
    public PurchaseConfirmPopupBattlePassController Controller =>
        Object.Need<PurchaseConfirmPopupBattlePassController>();
}
