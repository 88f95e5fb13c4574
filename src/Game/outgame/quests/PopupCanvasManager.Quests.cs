/*
 * Opens the daily quest popup and plays its opening sound.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenQuestPopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<DailyQuestPopupUI>();
    }
}
