/*
 * Plays the small popup's opening sound, then opens the Astra popup through Popups.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenAstraPopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<AstraPopupUI>();
    }
}
