/*
 * Plays the small popup sound, then opens the mailbox through `Popups`.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenPostPopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<PostPopupUI>();
    }
}
