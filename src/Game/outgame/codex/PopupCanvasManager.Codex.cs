/*
 * Opens the codex through Popups, after starting its opening sound.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenBlessDictionaryPopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<BlessDictionaryPopupUI>();
    }
}
