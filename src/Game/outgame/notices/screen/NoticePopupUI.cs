using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// The notice board in the camp. It shows the most important news, and words of the game's own where room is left.
/// </summary>
public sealed class NoticePopupUI : PopupUI
{
    const float RiseSeconds = 0.25f,
        Rise = 60,
        ApartSeconds = 0.08f,
        PinSeconds = 0.16f,
        FromAbove = 90,
        Turned = 3;

    public required Toggle dontShowTodayButton;
    public required Button linkButton;
    public required Box board;

    /// <summary>
    /// The papers, from the top. Each has words of the game's own, for when there is less news than paper.
    /// </summary>
    public required NoticePaper[] papers;

    /// <summary>The ids of all news that have hung on the open board.</summary>
    readonly HashSet<string> _told = [];

    /// <summary>All news of today, also those that found no paper.</summary>
    List<NoticeData> _news = [];

    public bool IsSuppressedToday => IsSuppressedOnDate(SaveLoadDataManager.Instance.Local, Clock.GetLocalNow());

    public static bool IsSuppressedOnDate(LocalData local, DateTimeOffset localNow) =>
        PlayersNews.IsDayHidden(local, localNow);

    /// <summary>Opens the board, unless the player wanted no more news today.</summary>
    public override void Open()
    {
        if (!IsSuppressedToday)
            base.Open();
    }

    public void OpenManually() => base.Open();

    /// <summary>Whether the player has read it here since the game began.</summary>
    public bool HasTold(NoticeData notice) => _told.Contains(notice.noticeId);

    public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed()
    {
        if (IsSuppressedToday)
            yield break;
        // The board opens while the gift before it still closes, or the player could start to do something in the camp.
        base.Open();
        while (IsAlive && (IsActive || UIManager.Instance.IsTransitioning))
            yield return null;
    }

    public void ToggleDontShowToday(bool isSet)
    {
        if (isSet)
            PlayersNews.HideToday(_news);
        else
            PlayersNews.ShowToday();
    }

    protected override void Created()
    {
        base.Created();
        dontShowTodayButton.Changed += ToggleDontShowToday;
        linkButton.Clicked += static () => ServerPages.Open(ServerPages.News);
    }

    protected override void OnOpen()
    {
        dontShowTodayButton.Set(IsSuppressedToday, tell: false);
        Fill().Watch("filling the notice board");
    }

    protected override void Shown()
    {
        foreach (NoticePaper paper in papers)
            paper.Object.LocalScale = default;
        Run(Co_Arrive());
    }

    async Task Fill()
    {
        bool wasHidden = IsSuppressedToday;
        List<NoticeBackendEntry> told = await NoticeService.GetActiveAsync(forceRefresh: false);
        if (!IsAlive)
            return;
        _news = PlayersNews.Choose(told);
        // He was quicker than the answer, and means these, too.
        if (!wasHidden && IsSuppressedToday)
            PlayersNews.HideToday(_news);
        for (int i = 0; i < papers.Length; i++)
            if (i < _news.Count)
                papers[i].Show(_news[i]);
            else
                papers[i].ShowOwn();
        // On a slow line he may have closed it before they came.
        if (IsOpen)
            _told.UnionWith(_news.Take(papers.Length).Select(static notice => notice.noticeId));
    }

    /// <summary>The board rises, and the papers are pinned on one after the other.</summary>
    IEnumerator Co_Arrive()
    {
        Game.Tweens.Run(board, RiseSeconds, part => board.Shift = new(0, Rise * (part - 1))).InRealTime();
        yield return Wait.RealSeconds(RiseSeconds);
        foreach (NoticePaper paper in papers)
        {
            Box box = paper.Object.Need<Box>();
            Game.Tweens.Run(paper, PinSeconds, part =>
                {
                    box.Shift = new(0, FromAbove * (1 - part));
                    paper.Object.LocalAngle = Turned * (1 - part);
                    paper.Object.LocalScale = new(1);
                })
                .InRealTime()
                .OnCompleted(static () => Sfx.Play(SfxId.UI_Toggle));
            yield return Wait.RealSeconds(ApartSeconds);
        }
    }
}
