using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    /// <summary>News over the camp.</summary>
    public required NoticeView noticeView;

    /// <summary>Also for whoever wanted to see it no more today.</summary>
    public void OpenNoticePopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<NoticePopupUI>().OpenManually();
    }
}
