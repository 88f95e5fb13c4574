using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    /// <summary>Shows news over the camp.</summary>
    public required NoticeView noticeView;

    /// <summary>Opens the board even if the player has chosen to see no more news today.</summary>
    public void OpenNoticePopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<NoticePopupUI>().OpenManually();
    }
}
