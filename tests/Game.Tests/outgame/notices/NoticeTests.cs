/*
 * Plays how news reach the player: first on the Board, which opens after an arrival, then one by
 * one in the View over the camp. WaitForBoard, PassNews and ArriveInPeace bring a test to a known
 * point of that path. News come from the server through Publish and PublishFive, or are laid
 * straight into the NoticeList of PreloadSessionCache. NoticeService tells through
 * IsEntryCheckDone when nothing more is to come, and "not today" and hidden notices are kept in
 * Save.Local.
 */
using System.Globalization;
using System.Numerics;
using Engine;
using OutGame.Boot;
using Xunit;

/// <summary>News at the board and over the camp, with the real server.</summary>
public sealed class NoticeTests : IDisposable
{
    /// <summary>
    /// Handed to every game that Start makes, so a second game in the same test finds what the
    /// first has saved.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    GameDriver _driver;

    public NoticeTests() => _driver = Start();

    NoticeSystemManager Manager => _driver.Find<NoticeSystemManager>();
    NoticeView View => _driver.Find<PopupCanvasManager>().noticeView;
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();
    GameManager Play => _driver.Find<GameManager>();
    static NoticePopupUI Board => Popups.Get<NoticePopupUI>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_arrival_opens_the_board_and_then_tells_the_other_news_while_the_hero_walks()
    {
        // The five are named "one" to "five". The board has room for three, so "four" and "five"
        // are left for the view.
        _driver.PublishFive();
        WaitForBoard();
        Assert.Equal(["one", "two", "three"], Board.papers.Select(static paper => paper.title.Value));
        // The board holds the game up, while the view further down does not, so the hero can walk
        // under it.
        Assert.True(Play.InGamePlayPauseCheck());
        _driver.Click(Board.closeButton);
        _driver.StepUntil(() => View.IsActive, 3);
        _driver.Run(0.5f);
        Assert.Equal(
            ("four", false, true),
            (View.titleText.Value, Play.InGamePlayPauseCheck(), NoticeService.IsShowingNotice)
        );
        // The player never wants to see this one again. The next one goes by itself.
        _driver.Click(View.dontShowButton);
        _driver.Run(1);
        Assert.Equal(("five", "four"), (View.titleText.Value, Assert.Single(Save.Local.dontShowNoticeIds)));
        // Nobody closes "five". Its own time ends within these seconds, and as no news are left
        // the check is done.
        _driver.Run(8.5f);
        Assert.Equal((false, true), (View.IsActive, NoticeService.IsEntryCheckDone));
        // Whoever asks for the news sees them all again.
        Manager.ForceCheckAndShowNotices();
        _driver.Run(0.5f);
        Assert.Equal("one", View.titleText.Value);
    }

    [Fact]
    public void What_was_just_read_on_the_board_is_not_told_again()
    {
        WaitForBoard();
        // The only news there are, and they were read on the board, so the view must stay away
        // afterwards.
        Assert.Equal("Welcome to the camp", Board.papers[0].title.Value);
        _driver.Click(Board.closeButton);
        ArriveInPeace();
        _driver.Run(3);
        Assert.Equal((false, true), (View.IsActive, NoticeService.IsEntryCheckDone));
    }

    [Fact]
    public void News_that_come_after_he_has_closed_the_board_are_told_over_the_camp()
    {
        PassNews();
        _driver.Publish("fresh");
        // The answer needs 3 seconds but the board is closed after 1, so the fresh news cannot
        // have been read there.
        _driver.Server.DelaySeconds = 3;
        Board.OpenManually();
        _driver.Run(1);
        _driver.Click(Board.closeButton);
        Play.Run(Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed());
        _driver.StepUntil(() => View.IsActive, 5);
        Assert.Equal("fresh", View.titleText.Value);
    }

    /// <summary>Else he would never read the one that comes next.</summary>
    [Fact]
    public void A_double_click_hides_one_notice()
    {
        _driver.PublishFive();
        WaitForBoard();
        _driver.Click(Board.closeButton);
        _driver.StepUntil(() => View.IsActive, 3);
        _driver.Run(0.5f);
        // The place is remembered because the second tap must hit the same spot, whatever stands
        // there 0.3 seconds later. It must not hide "five" as well.
        Vector2 never = _driver.PlaceOf(View.dontShowButton);
        _driver.Tap(never);
        _driver.Run(0.3f);
        _driver.Tap(never);
        _driver.Run(0.5f);
        Assert.Equal(["four"], Save.Local.dontShowNoticeIds);
    }

    [Fact]
    public void Each_notice_comes_with_its_whole_time()
    {
        _driver.PublishFive();
        WaitForBoard();
        _driver.Click(Board.closeButton);
        _driver.StepUntil(() => View.IsActive, 3);
        _driver.Run(0.1f);
        // The line shortens as time passes. It is measured 0.1 seconds after the notice came, and
        // so is that of "five", which allows an exact comparison below.
        float whole = View.bottomLine.size.X;
        _driver.Run(2);
        Assert.True(View.bottomLine.size.X < whole);
        _driver.Click(View.closeButton);
        _driver.StepUntil(() => View.titleText.Value == "five", 1);
        _driver.Run(0.1f);
        Assert.Equal(whole, View.bottomLine.size.X);
    }

    [Fact]
    public void In_each_start_news_come_by_themselves_once()
    {
        PassNews();
        // Tells the arrival once more that the camp stands. The news have already come in this
        // start, so neither board nor view may open.
        Play.Arrival.CampStands();
        _driver.Run(2);
        Assert.Equal((false, false), (View.IsActive, Board.IsOpen));
    }

    [Fact]
    public void A_check_in_the_place_of_another_is_done_only_after_its_own_news()
    {
        PassNews();
        // Waits for true first, since otherwise the false at the end could be left over from the
        // start.
        _driver.StepUntil(static () => NoticeService.IsEntryCheckDone, 3);
        NoticeService.InvalidateAndStalePreload();
        Manager.CheckAndShowNotices();
        // Takes the place of the check begun just before. The end of that one must not be taken
        // for the end of this one, whose news are still to come.
        Manager.ForceCheckAndShowNotices();
        Assert.False(NoticeService.IsEntryCheckDone);
    }

    [Fact]
    public void Whoever_asks_when_all_news_are_over_is_told_so()
    {
        PassNews();
        // An end 2 milliseconds after the count begins is long past, so the list is not empty and
        // yet holds nothing to show.
        PreloadSessionCache.Instance.NoticeList = [FreshNews.Of("over", endAtMs: 2)];
        Manager.ForceCheckAndShowNotices();
        _driver.Run(0.5f);
        Assert.Equal((true, Game.Of<Texts>().Get("UI_No Notice_Name")), (View.IsActive, View.titleText.Value));
        // Without news the board says something of its own.
        Board.OpenManually();
        _driver.Run(0.5f);
        Assert.Equal(
            (Game.Of<Texts>().Get("news.gate"), "icons/summon"),
            (Board.papers[0].title.Value, Board.papers[0].sign.picture?.Name)
        );
    }

    [Fact]
    public void Not_today_holds_until_midnight_also_after_a_restart()
    {
        WaitForBoard();
        _driver.Click(Board.dontShowTodayButton);
        // The day is noted by the local time of the game's clock, which is what makes it end at
        // the player's midnight.
        Assert.Equal(
            _driver.Game.Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture),
            Save.Local.noticePopupSuppressDate
        );
        _driver.Click(Board.closeButton);
        ArriveInPeace();
        // The note must be on the disk before the game ends, or the second game could not find it.
        _driver.FinishSaving();
        _driver.Dispose();
        _driver = Start();
        // Fails as soon as board or view shows, so it passes only if the second game has read the
        // note of the first.
        ArriveInPeace();
        Assert.False(NoticePopupUI.IsSuppressedOnDate(Save.Local, _driver.Game.Clock.GetLocalNow().AddDays(1)));
    }

    [Fact]
    public void Not_today_is_also_meant_for_news_that_found_no_room_at_the_board()
    {
        PassNews();
        // With three places on the board "four" is never seen there, yet "not today" has to cover
        // it too.
        PreloadSessionCache.Instance.NoticeList =
        [
            FreshNews.Of("one"),
            FreshNews.Of("two"),
            FreshNews.Of("three"),
            FreshNews.Of("four"),
        ];
        Board.OpenManually();
        _driver.Run(1);
        _driver.Click(Board.dontShowTodayButton);
        _driver.Click(Board.closeButton);
        _driver.Run(1);
        Play.Run(Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed());
        _driver.Run(0.5f);
        Assert.Equal((false, true), (View.IsActive, NoticeService.IsEntryCheckDone));
    }

    [Fact]
    public void Not_today_is_also_meant_for_news_that_are_still_on_their_way()
    {
        PassNews();
        _driver.Publish("fresh");
        _driver.Server.DelaySeconds = 3;
        Board.OpenManually();
        _driver.Run(1);
        // Clicked after 1 of the 3 seconds, so the board does not know "fresh" yet.
        _driver.Click(Board.dontShowTodayButton);
        _driver.Click(Board.closeButton);
        _driver.Run(4);
        // Shows that the answer did arrive. Without this the silence below could simply mean that
        // there were no news.
        Assert.Equal("fresh", Board.papers[0].title.Value);
        Play.Run(Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed());
        _driver.Run(0.5f);
        Assert.Equal((false, true), (View.IsActive, NoticeService.IsEntryCheckDone));
    }

    /// <summary>The board still opens when the player asks for it, and shows that "not today" is set.</summary>
    [Fact]
    public void Not_today_is_not_meant_for_what_is_published_later()
    {
        WaitForBoard();
        _driver.Click(Board.dontShowTodayButton);
        _driver.Click(Board.closeButton);
        ArriveInPeace();
        // The first was already there when "not today" was set and stays hidden. Only the second
        // is new.
        PreloadSessionCache.Instance.NoticeList = [FreshNews.Of("welcome-to-camp"), FreshNews.Of("later")];
        Play.Run(Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed());
        _driver.Run(0.5f);
        Assert.Equal("later", View.titleText.Value);
        Manager.CancelEntryNoticeFlow();
        _driver.Find<PopupCanvasManager>().OpenNoticePopup();
        _driver.Run(1);
        Assert.Equal((true, true), (Board.IsOpen, Board.dontShowTodayButton.isSet));
    }

    [Fact]
    public void Whoever_leaves_takes_no_news_into_a_fight()
    {
        _driver.PublishFive();
        WaitForBoard();
        _driver.Click(Board.closeButton);
        _driver.StepUntil(() => View.IsActive, 3);
        // Leaving the camp through the gate calls this.
        _driver.Find<CampArrivalFlowManager>().CancelForCampExit("a test");
        _driver.Run(1);
        Assert.False(View.IsActive);
        // The player leaves while the news are asked for, while one slides in, while it stays, and while it goes.
        foreach (float seconds in (float[])[0, 0.1f, 0.3f, 1, 8.4f])
        {
            // Forgets the known news, so each round has to ask for them again.
            PreloadSessionCache.Instance.NoticeList = null;
            NoticeService.CheckAndShowNoticesAsync().Watch("a test");
            _driver.Run(seconds);
            Manager.CancelEntryNoticeFlow();
            // The view must be gone within 0.3 seconds, and after one more second it must still
            // be, so a late answer cannot bring it back.
            _driver.Run(0.3f);
            Assert.Equal((false, true), (View.IsActive, NoticeService.IsEntryCheckDone));
            _driver.Run(1);
            Assert.False(View.IsActive);
        }
    }

    [Fact]
    public void Whatever_ends_a_notice_is_told_once()
    {
        _driver.StepUntil(static () => Board.IsOpen, 10);
        Board.Close();
        _driver.Run(1);
        Manager.CancelEntryNoticeFlow();
        _driver.Run(1);
        int closed = 0,
            dismissed = 0;
        foreach (
            Action end in (Action[])
                [View.Close, View.CloseWithDontShow, () => View.Object.IsOn = false, static () => { }]
        )
        {
            View.Show(new() { titleKey = "one", autoCloseDuration = 0.5f }, () => closed++, () => dismissed++);
            _driver.Run(0.4f);
            end();
            // The notice may already have ended here, and then these two must do nothing. Each of
            // the four rounds adds one to one of the counts, 3 + 1 in the end.
            View.Close();
            View.CloseWithDontShow();
            _driver.Run(1.5f);
        }
        // Only the second end means that the player never wants to see it again. The last one is its own time.
        Assert.Equal((3, 1, false), (closed, dismissed, View.IsActive));
    }

    [Fact]
    public void News_speak_the_players_language_or_are_not_for_him()
    {
        _driver.StepUntil(static () => Board.IsOpen, 10);
        Board.Close();
        _driver.Run(1);
        // The game runs in English. A title without "en" keeps the notice away, while a content
        // without it falls back to what it has. A title that is the key of a text is looked up,
        // and "plain" is shown as it stands.
        foreach (
            (string title, string content, string? seen) in ((string, string, string?)[])
                [
                    ("""{"en":"Hello","ko":"안녕"}""", """{"ko":"끝"}""", "Hello 끝"),
                    ("""{"ko":"안녕"}""", "plain", null),
                    ("news.today", "plain", "Hide for today plain"),
                ]
        )
        {
            Manager.CancelEntryNoticeFlow();
            _driver.Run(0.5f);
            // The notice begins at 1 and ends at the largest number there is, so its time never
            // keeps it away and only the language decides.
            PreloadSessionCache.Instance.NoticeList =
            [
                new()
                {
                    noticeId = "x",
                    titleKey = title,
                    contentKey = content,
                    startAtMs = 1,
                    endAtMs = long.MaxValue,
                },
            ];
            NoticeService.CheckAndShowPreloadedNoticesOnly();
            _driver.Run(0.5f);
            Assert.Equal(seen, View.IsActive ? $"{View.titleText.Value} {View.contentText.Value}" : null);
        }
    }

    void WaitForBoard()
    {
        // The further second lets the board come to rest before anything on it is read or clicked.
        _driver.StepUntil(static () => Board.IsOpen, 10);
        _driver.Run(1);
    }

    /// <summary>Passes the board and whatever comes after it.</summary>
    void PassNews()
    {
        WaitForBoard();
        _driver.Click(Board.closeButton);
        // Gives the view time to begin with what is left. The cancel then ends it, so the test
        // goes on with no news under way.
        _driver.Run(3);
        Manager.CancelEntryNoticeFlow();
    }

    /// <summary>Comes to the camp and waits until the hero can walk. No news may show meanwhile.</summary>
    void ArriveInPeace()
    {
        _driver.Run(1);
        // The check sits inside the condition and so runs at each step. News that show up only for
        // a moment fail the test too.
        _driver.StepUntil(
            () =>
            {
                Assert.Equal((false, false), (Board.IsOpen, View.IsActive));
                return Whereabouts.IsInCamp
                    && _driver.Find<CampArrivalFlowManager>().IsIdle
                    && !Play.InGamePlayPauseCheck();
            },
            15
        );
    }

    GameDriver Start()
    {
        // English is fixed because some tests compare whole texts. The caller must dispose of the
        // driver it gets before it asks for another.
        GameDriver driver = GameDriver.Start("1.Game", language: "en", files: _files, tellsNews: true);
        driver.SignIn();
        // The daily gift would open before the news.
        PreloadSessionCache.Instance.DailyGifts = [];
        return driver;
    }
}
