/*
 * Opens the board of prizes for one banner, for instance from a camp door.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenDimensionSummonPopup(DimensionBannerData banner)
    {
        DimensionSummonPopupUI board = GetPopup<DimensionSummonPopupUI>();
        // Comes before Open, so the board already has its banner.
        board.Prepare(banner);
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        board.Open();
    }
}
