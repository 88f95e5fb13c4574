using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Shows single news over the camp, one after the other. A check reads the news and puts them into a queue, from which
/// each is shown once the one before is closed. A new check replaces the last one.
/// </summary>
public sealed class NoticeSystemManager : Singleton<NoticeSystemManager>
{
    /// <summary>The seconds after which a notice closes that doesn't name its own time.</summary>
    public float defaultAutoCloseDuration = 5;

    readonly Queue<NoticeData> _queue = [];

    /// <summary>The notice that the player sees.</summary>
    NoticeData? _current;
    Routine? _checking,
        _showing;

    /// <summary>False while the news are being read.</summary>
    bool _isChecked = true;

    public bool HasActiveNotice => _current is not null;
    public bool IsEntryCheckDone => _isChecked && !IsShowingNotice;
    public bool IsShowingNotice => HasActiveNotice || _queue.Count > 0;

    static NoticeView View => PopupCanvasManager.Instance.noticeView;
    static bool IsInFight =>
        GameManager.Instance.ActivePlayer is not null && SaveLoadDataManager.Instance.CurrentStage != StageType.Camp;

    /// <summary>From now on the news count as not yet read, for whoever waits until all were shown.</summary>
    public void BeginEntryCheck() => _isChecked = false;

    /// <summary>Shows the news at an arrival in the camp.</summary>
    public void CheckAndShowNotices() => Check(isManual: false);

    /// <summary>
    /// Shows the news to a player who asks for them. He also sees those that he had hidden, and is told when there
    /// are none.
    /// </summary>
    public void ForceCheckAndShowNotices() => Check(isManual: true);

    public void CheckAndShowPreloadedNoticesOnly()
    {
        FirebaseNoticeBackendClient client = BackendClients.Notice;
        List<NoticeBackendEntry> known = client.Known ?? [];
        client.Known = null;
        _queue.Clear();
        Fill(known, alsoHidden: false);
        _isChecked = true;
        ShowNext();
    }

    /// <summary>Shows one more notice, after those that already wait.</summary>
    public void ShowNotice(NoticeData? notice)
    {
        if (notice is null)
            return;
        _queue.Enqueue(notice);
        ShowNext();
    }

    public void CloseCurrentNotice()
    {
        if (HasActiveNotice)
            View.Close();
    }

    /// <summary>
    /// Ends the check, since the hero leaves the camp. News that are still being read won't be shown.
    /// </summary>
    public void CancelEntryNoticeFlow()
    {
        _checking?.Stop();
        _queue.Clear();
        _isChecked = true;
        CloseCurrentNotice();
    }

    protected override void SceneLeft() => CancelEntryNoticeFlow();

    void Check(bool isManual)
    {
        // Stopped first, since its end would mark the new check as done.
        _checking?.Stop();
        BeginEntryCheck();
        _checking = Run(Co_Check(isManual));
    }

    IEnumerator Co_Check(bool isManual)
    {
        const float SlowSeconds = 0.2f;
        using (new SlowWait(SlowSeconds, isShown: isManual))
            try
            {
                if (!isManual && !SaveLoadDataManager.Instance.IsCampTutorialDone)
                    yield break;
                Task<List<NoticeBackendEntry>> asked = NoticeService.GetActiveAsync(forceRefresh: false);
                yield return Wait.Ended(asked);
                if (asked is { IsCompletedSuccessfully: true, Result: { } told })
                    Fill(told, alsoHidden: isManual);
                if (isManual && _queue.Count == 0)
                    View.ShowEmpty();
            }
            finally
            {
                _isChecked = true;
            }
        ShowNext();
    }

    void Fill(List<NoticeBackendEntry> told, bool alsoHidden)
    {
        // Those of the last check that still wait are shown all the same.
        if (told.Count == 0)
            return;
        _queue.Clear();
        NoticePopupUI? board = PopupCanvasManager.Instance.FindPopup<NoticePopupUI>();
        foreach (NoticeData notice in PlayersNews.Choose(told))
            if (alsoHidden || !PlayersNews.IsHidden(notice) && board?.HasTold(notice) != true)
                _queue.Enqueue(notice);
    }

    void ShowNext()
    {
        if (_showing is null or { HasEnded: true })
            _showing = Run(Co_Show());
    }

    IEnumerator Co_Show()
    {
        while (_queue.TryDequeue(out NoticeData? next))
        {
            if (IsInFight)
            {
                _queue.Clear();
                yield break;
            }
            _current = next;
            if (next.autoCloseDuration < 0)
                next.autoCloseDuration = defaultAutoCloseDuration;
            View.Show(next, onClose: () => _current = null, onDontShow: () => Hide(next));
            while (_current == next)
                yield return null;
        }
    }

    void Hide(NoticeData notice)
    {
        _current = null;
        PlayersNews.HideForGood(notice);
    }
}
