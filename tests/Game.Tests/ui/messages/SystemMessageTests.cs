/*
 * Checks the two message toasts of the popup canvas, Hub.systemMessageUI and
 * Hub.messages.systemMessageUIType2: how they replace each other, when they close and what they
 * must not cover. Tests show a message, let the driver run so that it can appear, and read
 * IsShowing, the text or the box on the canvas. Messages given to ShowInRoom also wait for popups
 * and screen transitions. The last two tests use the driver of a RunRoom instead of _driver,
 * because they need a hero in a room.
 */
using System.Collections;
using Engine;
using Xunit;

public sealed class SystemMessageTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_newer_message_replaces_the_one_that_is_read()
    {
        string told = "";
        SystemMessageUI toast = Hub.systemMessageUI;
        Hub.ShowSystemMessage("popup.retry", 1, onComplete: () => told += "a");
        // Each showing has its own generation number, by which a caller can tell whether its
        // message is still the one on screen.
        int first = toast.ShowGeneration;
        _driver.Run(0.2f);
        Assert.Equal("다시 시도", toast.messageText.Value);
        Hub.ShowSystemMessage("Bag full", waitForClick: true, onComplete: () => told += "b");
        // Pointer clicks count only after 1 s of real time, so the click at 0.5 s below must leave
        // the message open.
        toast.SetPointerClickableAfter(_driver.Game.Clock.RealTime + 1);
        Assert.False(toast.IsShowingGeneration(first));
        _driver.Run(0.5f);
        _driver.Click(toast);
        _driver.Run(0.5f);
        // The text is still there and told is empty: the replaced message never reports
        // completion, and the new one hasn't yet.
        Assert.Equal(("Bag full", ""), (toast.messageText.Value, told));
        // The sign on the message shows this key.
        _driver.Press(Key.Space);
        _driver.Run(0.2f);
        Assert.Equal("b", told);
        // Only the message that was closed by the player counts as completed; the replaced
        // generation doesn't.
        Assert.True(toast.IsGenerationCompleted(toast.ShowGeneration) && !toast.IsGenerationCompleted(first));
    }

    /// <summary>The message comes by itself, and a player who still strikes with the mouse hasn't read it.</summary>
    [Fact]
    public void Clicks_that_still_belong_to_a_fight_take_no_message_away()
    {
        // A tap just before the message makes the following clicks look like part of the fight.
        _driver.Tap(new(540, 1500));
        Hub.ShowSystemMessage("lesson.card", waitForClick: true);
        // Four clicks, 0.3 s apart, must all be ignored.
        for (int i = 0; i < 4; i++)
        {
            _driver.Click(Hub.systemMessageUI);
            _driver.Run(0.3f);
        }
        Assert.True(Hub.systemMessageUI.IsShowing);
        _driver.Run(0.5f);
        // This click comes 0.8 s after the last one (0.3 + 0.5), and after such a pause it closes
        // the message.
        _driver.Click(Hub.systemMessageUI);
        _driver.Run(0.3f);
        Assert.False(Hub.systemMessageUI.IsShowing);
    }

    [Fact]
    public void A_message_without_a_given_time_stays_long_enough_to_be_read()
    {
        Hub.ShowSystemMessage("ad_load_failed");
        // Without a given time the message still stands after 2 s and is gone after 3 s.
        _driver.Run(2);
        Assert.True(Hub.systemMessageUI.IsShowing);
        _driver.Run(1);
        Assert.False(Hub.systemMessageUI.IsShowing);
    }

    [Fact]
    public void Both_kinds_of_messages_can_be_read_at_once()
    {
        Hub.ShowSystemMessage("popup.back_to_title", 1);
        Hub.ShowSystemMessageType2("popup.back_to_title", 1);
        _driver.Run(0.3f);
        Area[] seen =
        [
            .. new[] { Hub.systemMessageUI, Hub.messages.systemMessageUIType2 }.Select(toast =>
                toast.Object.Get<Box>().AreaOnCanvas
            ),
        ];
        // Both toasts must have opened to a real height first, or the comparison of their edges
        // would prove little.
        Assert.All(seen, area => Assert.True(area.Size.Y > 100));
        // The lowest edge of the first toast lies above the highest edge of the second, so they
        // can't overlap.
        Assert.True(seen[0].Least.Y > seen[1].Most.Y);
    }

    [Fact]
    public void Messages_of_many_lines_stay_above_the_lower_edge()
    {
        // Eighteen and sixteen lines at once make both toasts tall enough to compete for the
        // height of the window.
        Hub.ShowSystemMessage(string.Join('\n', Enumerable.Repeat("Line complete", 18)), 1);
        Hub.ShowSystemMessageType2(string.Join('\n', Enumerable.Repeat("Line complete", 16)), 1);
        _driver.Run(0.3f);
        Area[] seen =
        [
            .. new[] { Hub.systemMessageUI, Hub.messages.systemMessageUIType2 }.Select(toast =>
                toast.Object.Get<Box>().AreaOnCanvas
            ),
        ];
        // The lower toast has to end 1 to 40 above the window's lower edge.
        Assert.InRange(seen[1].Least.Y - _driver.Game.Screens.Window.Least.Y, 1, 40);
        Assert.False(seen[0].Touches(seen[1]));
    }

    /// <summary>Only between the buttons of the camp messages are narrower.</summary>
    [Fact]
    public void What_a_line_of_blessings_brings_stands_in_one_line_each()
    {
        // Both messages have three lines. Equal heights show that none of the long lines was
        // wrapped into a fourth.
        Assert.Equal(
            HeightOf("Attack\nDamage\nDamage"),
            HeightOf("Attack 25 → 27\nPhantom Sword · More damage 0% → 21%\nLightning Sword · More damage 0% → 6%")
        );

        float HeightOf(string message)
        {
            Hub.ShowSystemMessage(message, 1);
            // The toast needs a moment to take the size of the new text before it is measured.
            _driver.Run(0.3f);
            return Hub.systemMessageUI.Object.Need<Box>().AreaOnCanvas.Size.Y;
        }
    }

    [Fact]
    public void Words_about_the_room_wait_also_for_the_next_screen()
    {
        MergeGuide first = Popups.Open<MergeGuide>();
        _driver.Run(0.5f);
        // A popup is open, so the message is held back, and its 1 s must not run out while it
        // waits.
        Hub.messages.ShowInRoom("a", 1);
        first.Close();
        // Only 0.3 s pass between the two popups; the message must not use this short gap.
        _driver.Run(0.3f);
        SettingsPopupUI next = Popups.Open<SettingsPopupUI>();
        _driver.Run(1);
        Assert.False(Hub.messages.systemMessageUIType2.IsShowing);
        next.Close();
        _driver.Run(1);
        // A second after the last popup has closed the message is up, so the waiting hasn't
        // consumed its time.
        Assert.True(Hub.messages.systemMessageUIType2.IsShowing);
    }

    /// <summary>It lay over the picture of the way, and then over the foes of the next room.</summary>
    [Fact]
    public void Words_about_the_room_go_when_the_hero_leaves_and_others_wait_for_the_next_one()
    {
        SystemMessageUI words = Hub.messages.systemMessageUIType2;
        TransitionCanvasManager cover = TransitionCanvasManager.Instance;
        Hub.messages.ShowInRoom("a", 5);
        _driver.Run(1);
        Assert.True(words.IsShowing);
        cover.Cover(TransitionType.Fade);
        // The cover takes the message away within 0.1 s, although 5 s were asked for.
        _driver.Run(0.1f);
        Assert.False(words.IsShowing);
        GameManager.Instance.EnterRoom(_driver.MakeRoom(RoomType.Combat));
        // This one is asked for while the screen is covered, so it belongs to the next room and
        // waits for Uncover.
        Hub.messages.ShowInRoom("b", 5);
        _driver.Run(2);
        Assert.False(words.IsShowing);
        cover.Uncover(TransitionType.Fade);
        _driver.Run(3);
        // Only "b" appears; "a" was dropped with the room it spoke about and doesn't return.
        Assert.Equal((true, "b"), (words.IsShowing, words.messageText.Value));
    }

    [Theory, InlineData(1280, 720), InlineData(540, 960)]
    public void Messages_leave_news_and_an_altars_words_readable(int width, int height)
    {
        // The window is kept in a local as well, since SeeBoth cuts the areas against it.
        Area window = _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Hub.blessingInfoVisController.Show(_driver.Content.Get<Bless>("dokkaebi-club"), null);
        _driver.Run(1);
        SeeBoth(Hub.blessingInfoVisController.ledge);
        Hub.blessingInfoVisController.Hide();
        _driver.Run(1);
        Hub.noticeView.Show(new() { titleKey = "News" }, null, null);
        SeeBoth(Hub.noticeView);
        // The notice view is switched off before the notice popup is opened, so that each kind of
        // news is checked alone.
        Hub.noticeView.Object.IsOn = false;
        Hub.OpenNoticePopup();
        _driver.Run(1);
        SeeBoth(Popups.Get<NoticePopupUI>().board.Object.GetInChildren<StaysReadable>());

        void SeeBoth(Component news)
        {
            Hub.ShowSystemMessage("Linked!", 1);
            Hub.ShowSystemMessageType2("popup.back_to_title", 1);
            _driver.Run(0.5f);
            Area[] seen =
            [
                .. new Component[] { news, Hub.systemMessageUI, Hub.messages.systemMessageUIType2 }.Select(part =>
                    part.Object.Get<Box>().AreaOnCanvas
                ),
            ];
            // None of the three areas may touch another: the news, the first toast and the second.
            Assert.False(seen[0].Touches(seen[1]) || seen[0].Touches(seen[2]) || seen[1].Touches(seen[2]));
            // Cutting an area by the window leaves it unchanged only if it lies wholly inside.
            Assert.All(seen, area => Assert.Equal(area, window.Cut(area)));
            // Together with the 0.5 s above this outlasts the 1 s of both toasts, so the next
            // check starts without them.
            _driver.Run(1);
        }
    }

    /// <summary>A line of the board is completed before the way out, and the view follows the hero there.</summary>
    [Theory, InlineData(1280, 720), InlineData(1024, 768), InlineData(540, 960)]
    public void Messages_hide_neither_the_hero_nor_the_way_out_nor_buttons(int width, int height)
    {
        using var room = new RunRoom();
        GameDriver driver = room.Driver;
        driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        FixedCanvasManager hud = driver.Open<FixedCanvasManager>();
        hud.panels.campPanelRoot.Object.IsOn = false;
        // The skip button is switched on to give the message something it has to avoid.
        hud.tutorialSkip.Object.IsOn = true;
        PopupCanvasManager hub = driver.Open<PopupCanvasManager>();
        Portal gate = room.Place<Portal>("golden-elevator", 4, 4);
        // The gate is listed among the room's portals before the room is entered, so that it
        // already counts as a way out then.
        room.Room.portals.Add(gate);
        room.Enter();
        driver.Run(2);
        // Four lines make the message tall, which is the hard case for a small window.
        hub.messages.ShowInRoom("1\n2\n3\n4", 2);
        driver.Run(1);
        Area words = hub.messages.systemMessageUIType2.Object.Get<Box>().AreaOnCanvas;
        Camera camera = driver.Game.Drawing.Camera;
        Assert.True(hub.messages.systemMessageUIType2.IsShowing);
        Assert.False(words.Touches(hud.tutorialSkip.Object.Get<Box>().AreaOnCanvas));
        // World positions are turned into canvas positions first. The test looks at the point
        // where each stands, not at the whole figure.
        foreach (Component seen in (Component[])[room.Hero, gate])
            Assert.False(words.Contains(camera.ToCanvas(seen.Object.Position)), $"{seen} is hidden");
    }

    /// <summary>All of it came at once and hid half of the room.</summary>
    [Theory, InlineData(1280, 720), InlineData(960, 960), InlineData(540, 960)]
    public void News_of_a_run_come_one_after_the_other_and_hide_nobody(int width, int height)
    {
        using var room = new RunRoom();
        GameDriver driver = room.Driver;
        driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        driver.Open<FixedCanvasManager>().panels.campPanelRoot.Object.IsOn = false;
        PopupCanvasManager hub = driver.Open<PopupCanvasManager>();
        room.Enter();
        driver.Run(2);
        // The blessing was taken before its line was complete.
        BlessingUnlockBannerUI news = hub.banners.blessingUnlockBanner;
        // The news is queued before the room message is asked for, and yet the message must come
        // first; Co_WaitForTurn holds the news back.
        hub.Run(Co_TellOfBlessing());
        hub.messages.ShowInRoom("1\n2\n3\n4", 4);
        driver.Run(1);
        SystemMessageUI line = hub.messages.systemMessageUIType2;
        Assert.Equal((true, false), (line.IsShowing, news.IsActive));
        SeeHero(line);
        // The cards of a won fight hide it before it is read.
        PopupUI cards = Popups.Open<SettingsPopupUI>();
        driver.Run(0.3f);
        // An open popup hides the line, but it must come back after closing because it hasn't been
        // read.
        Assert.False(line.IsShowing);
        cards.Close();
        driver.Run(1);
        // A key pressed within a second of the line's return must not take it away; the one
        // pressed 1.5 s later may.
        driver.Press(Key.D);
        driver.Run(1.5f);
        Assert.Equal((true, false), (line.IsShowing, news.IsActive));
        // He has read it and goes on.
        driver.Press(Key.A);
        driver.Run(1);
        // Once the line is gone the news gets its turn, so the two are not on screen together.
        Assert.Equal((false, true), (line.IsShowing, news.IsActive));
        SeeHero(news);
        Popups.Open<SettingsPopupUI>();
        driver.Run(0.1f);
        // The news leaves the screen within 0.1 s when a popup opens.
        Assert.False(news.IsActive);

        IEnumerator Co_TellOfBlessing()
        {
            // The coroutine resumes only when its turn has come, and only then shows the banner.
            yield return hub.messages.Co_WaitForTurn();
            news.ShowRawText(null, "Nova", 3);
        }

        void SeeHero(Component words)
        {
            Area area = words.Object.Get<Box>().AreaOnCanvas;
            Assert.False(area.Contains(driver.Game.Drawing.Camera.ToCanvas(room.Hero.Object.Position)));
            Assert.Equal(area, driver.Game.Screens.Window.Cut(area));
        }
    }
}
