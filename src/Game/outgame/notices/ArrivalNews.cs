using System.Collections;
using Engine;

/// <summary>
/// Shows the news at an arrival in the camp: first the notice board, then single notices over the camp.
/// </summary>
sealed class ArrivalNews : INoticeBoard
{
    static NoticeSystemManager News => NoticeSystemManager.Instance;

    public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed() =>
        Popups.Get<NoticePopupUI>().Co_OpenAutomaticallyAndWaitUntilClosed();

    public IEnumerator Co_ShowNoticesAndWaitUntilClosed()
    {
        News.CheckAndShowNotices();
        while (!News.IsEntryCheckDone)
            yield return null;
    }

    public void Close()
    {
        PopupCanvasManager.Instance.FindPopup<NoticePopupUI>()?.Close();
        News.CancelEntryNoticeFlow();
    }
}
