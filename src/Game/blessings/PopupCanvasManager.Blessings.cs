using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The board, what lies beside it, and what is told of a blessing.</summary>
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

    /// <summary>Tells nothing about a blessing that karma still hides.</summary>
    public void ShowBlessInfoPopup(BlessInstance bless, Vector2 screenPosition)
    {
        if (bless.HiddenUntilPlacement)
            return;
        Sfx.Play(SfxId.UI_BingoInfoPopup);
        BlessInfoPopup details = GetPopup<BlessInfoPopup>();
        details.Prepare(bless, screenPosition);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        details.MoveToFrontUnder(
            covers.IsResultPanelVisible() ? covers.Object : UIManager.Instance.CurrentOpenPopup?.Object.Parent
        );
        details.Open();
    }

    /// <summary>The result of a run has gone, and the details must no longer lie over all covers.</summary>
    public void ReparentBlessInfoBackIfOnTransition() => FindPopup<BlessInfoPopup>()?.RestoreHomeParent();
}
