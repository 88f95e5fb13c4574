using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    /// <summary>Shows news over the camp.</summary>
    public required NoticeView noticeView;

    /// <summary>Opens the board also for a player who wanted no more news today.</summary>
    public void OpenNoticePopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<NoticePopupUI>().OpenManually();
    }
}
