using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenPassEnterPopups()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<PassEnterPopupsPopupUI>();
    }

    /// <param name="openPurchaseConfirmBattlePass">
    /// Whether to ask the player at once if he wants to buy the special side.
    /// </param>
    public void OpenPassUIBattlePass(string? passId, bool openPurchaseConfirmBattlePass)
    {
        if (!string.IsNullOrEmpty(passId))
            Popups.Get<PassUIBattlePassPopupUI>().Controller.Open(passId, openPurchaseConfirmBattlePass);
    }
}
