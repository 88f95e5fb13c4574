/// <summary>
/// Asks whether the player wants to open the special side of a pass. See
/// <see cref="PurchaseConfirmPopupBattlePassController"/>.
/// </summary>
public sealed class PurchaseConfirmPopupBattlePassUI : PopupUI
{
    public PurchaseConfirmPopupBattlePassController Controller =>
        Object.Need<PurchaseConfirmPopupBattlePassController>();
}
