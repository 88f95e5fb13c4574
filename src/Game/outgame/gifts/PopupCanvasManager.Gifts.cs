/*
 * Plays the opening sound at once, while the board's controller first reads the season.
 */
using Audio.SFX;
using Engine;

public sealed partial class PopupCanvasManager
{
    public void OpenZerizDailyGiftForReview()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<DailyGiftPopup>().Controller.OpenForReview().Watch("opening the gifts");
    }
}
