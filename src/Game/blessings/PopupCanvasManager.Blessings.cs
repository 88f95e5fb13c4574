using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The screens of the board, and those that describe a blessing.</summary>
public sealed partial class PopupCanvasManager
{
    public required BlessingInfoVisController blessingInfoVisController;

    public BlessBingoPopupController blessBingoPopupController =>
        GetPopup<BlessBingoPopup>().Object.Need<BlessBingoPopupController>();

    public BlessInventoryController blessInventoryController =>
        GetPopup<BlessInventoryPopup>().Object.Need<BlessInventoryController>();

    public void ShowBlessingUnlockedBanner(
        Picture? blessingIcon,
        string unlockInfoKey,
        float displaySeconds,
        params object[] formatArgs
    ) => banners.blessingUnlockBanner.Show(blessingIcon, unlockInfoKey, displaySeconds, formatArgs);

    public void OpenBlessRearrange()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            GetPopup<BlessRearrangePopup>().Object.Need<BlessRearrangeController>().Open(hero);
    }

    /// <summary>Shows nothing for a blessing that a karma curse still hides.</summary>
    public void ShowBlessInfoPopup(BlessInstance bless, Vector2 screenPosition)
    {
        if (bless.HiddenUntilPlacement)
            return;
        Sfx.Play(SfxId.UI_BingoInfoPopup);
        BlessInfoPopup details = GetPopup<BlessInfoPopup>();
        details.Prepare(bless, screenPosition);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        details.MoveToFrontUnder(
            covers.Results.IsShown ? covers.Object : UIManager.Instance.CurrentOpenPopup?.Object.Parent
        );
        details.Open();
    }

    /// <summary>
    /// Called when the result of a run is closed: the details no longer have to lie above all covers.
    /// </summary>
    public void ReparentBlessInfoBackIfOnTransition() => FindPopup<BlessInfoPopup>()?.RestoreHomeParent();
}
