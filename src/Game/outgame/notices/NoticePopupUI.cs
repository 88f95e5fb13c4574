using System.Collections;
using System.Globalization;
using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// The notice board in the camp. It shows the most important news, and words of the game's own where room is left.
/// </summary>
public sealed class NoticePopupUI : PopupUI
{
    const string DateForm = "yyyy-MM-dd";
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

    List<string> _hanging = [];

    public bool IsSuppressedToday => IsSuppressedOnDate(SaveLoadDataManager.Instance.Local, Clock.GetLocalNow());

    public static bool IsSuppressedOnDate(LocalData local, DateTimeOffset localNow) =>
        local.noticePopupSuppressDate == localNow.ToString(DateForm, CultureInfo.InvariantCulture);

    /// <summary>
    /// True for a notice that hung on the board when the player chose to see no more today. Later ones are new to him.
    /// </summary>
    public static bool HidesToday(string noticeId) =>
        SaveLoadDataManager.Instance.Local.noticePopupSuppressIds.Contains(noticeId)
        && IsSuppressedOnDate(SaveLoadDataManager.Instance.Local, Game.Current.Clock.GetLocalNow());

    /// <summary>Opens the board, unless the player wanted no more news today.</summary>
    public override void Open()
    {
        if (!IsSuppressedToday)
            base.Open();
    }

    public void OpenManually() => base.Open();

    public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed()
    {
        if (IsSuppressedToday)
            yield break;
        // The board opens while the gift before it still closes, or the player could start to do something in the camp.
        base.Open();
        while (IsAlive && (IsActive || UIManager.Instance.IsTransitioning))
            yield return null;
    }

    /// <summary>Saved at once, since the next start of the game must know it.</summary>
    public void ToggleDontShowToday(bool isSet)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Local.noticePopupSuppressDate = isSet
            ? Clock.GetLocalNow().ToString(DateForm, CultureInfo.InvariantCulture)
            : "";
        save.Local.noticePopupSuppressIds = isSet ? [.. _hanging] : [];
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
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
        List<NoticeData> news = NoticeWords.InPlayersLanguage(await NoticeService.GetActiveAsync(forceRefresh: false));
        if (!IsAlive)
            return;
        news =
        [
            .. news.Where(static notice => notice.IsActive())
                .OrderByDescending(static notice => notice.priority)
                .Take(papers.Length),
        ];
        for (int i = 0; i < papers.Length; i++)
            if (i < news.Count)
                papers[i].Show(news[i]);
            else
                papers[i].ShowOwn();
        _hanging = [.. news.Select(static notice => notice.noticeId)];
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
