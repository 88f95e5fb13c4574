using Engine;
using OutGame.Auth;
using Xunit;

public sealed class FCMManagerTests
{
    const float PauseSeconds = 30;

    [Fact]
    public void A_letter_lights_the_camp_and_each_message_works_once_after_a_dead_line()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        CampPanelController panel = driver.Find<CampPanelController>();
        FixedCanvasButtonBehaviour post = panel.postBtn;
        driver.Run(PauseSeconds);
        panel.SetPostRedDotVisible(false);
        driver.Server.IsCut = true;
        driver.Run(2 * PauseSeconds);
        camp.Clock.Begin += TimeSpan.FromDays(1);
        driver.Server.IsCut = false;
        Assert.NotEmpty(driver.Ask(static _ => MailService.SendTutorialClearRewardMailAsync()));
        panel.SetPostRedDotVisible(false);
        driver.StepUntil(() => post.IsPinVisible, PauseSeconds + 1);

        // The server hears that all has arrived, and tells nothing again.
        int asked = Asked();
        panel.SetPostRedDotVisible(false);
        driver.Run(PauseSeconds + 1);
        Assert.Equal((1, false), (Asked() - asked, post.IsPinVisible));

        int Asked() => driver.Server.Calls.Count(static call => call is { Function: "pushReceive", Status: 200 });
    }

    /// <summary>The hour is the player's own.</summary>
    [Theory]
    [InlineData(12, false, false, false, "")]
    [InlineData(12, true, false, false, "편지: 왔어요")]
    [InlineData(12, true, false, true, "")]
    [InlineData(20.9, true, false, false, "편지: 왔어요")]
    [InlineData(21, true, false, false, "")]
    [InlineData(7.9, true, false, false, "")]
    [InlineData(7.9, true, true, false, "편지: 왔어요")]
    [InlineData(8, true, false, false, "편지: 왔어요")]
    public void The_desktop_tells_what_the_player_wants_to_hear(
        double hour,
        bool isOn,
        bool isNightOn,
        bool hasFocus,
        string told
    )
    {
        using var driver = GameDriver.Start(
            "dim",
            wallClock: new WallClock(new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero).AddHours(hour))
        );
        driver.Manager<SaveLoadDataManager>().InitializeFromLocal();
        SaveLoadDataManager.Instance.Local.isNoticeOn = isOn;
        SaveLoadDataManager.Instance.Local.isNightEventNoticeOn = isNightOn;
        driver.Game.Application.SetFocus(hasFocus);
        new PushReactions().Take(new Dictionary<string, string> { ["title"] = "편지", ["text"] = "왔어요" });
        Assert.Equal(told, string.Join(", ", Desktop.Told));
    }

    /// <summary>Whoever has minimised the game wants to hear of news.</summary>
    [Fact]
    public void A_minimised_game_tells_of_a_letter()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        // At night the game wakes nobody, so it is day.
        camp.Clock.Begin += TimeSpan.FromHours(12);
        PushNotificationConsent.ApplySettingsToggle(enabled: true);
        FCMManager.Instance.RequestPushDeliverySync();
        driver.Run(1);
        driver.Game.Application.SetFocus(false);
        driver.Game.Application.SetPaused(true);
        double time = driver.Game.Clock.RealTime;
        Task<string> written = MailService.SendTutorialClearRewardMailAsync();
        for (int seconds = 0; seconds < 2 * PauseSeconds; seconds++)
        {
            camp.Clock.Begin += TimeSpan.FromSeconds(1);
            driver.Rest();
        }
        Assert.Equal(
            (true, 1, time),
            (written.IsCompletedSuccessfully, Desktop.Told.Count, driver.Game.Clock.RealTime)
        );
    }

    [Fact]
    public void Each_message_does_its_work_once()
    {
        using var driver = GameDriver.Start("dim");
        var reactions = new PushReactions();
        string[] types =
        [
            "notice_changed",
            "notice_changed",
            "",
            "new_mail",
            "new_mail",
            "ops_refresh notice_changed",
            "ops_refresh mailbox_changed",
            "ops_refresh new_mail",
            "unknown",
        ];
        string effects = "";
        foreach (string type in types)
        {
            Boot.NoticeList = [];
            Boot.MailInbox = [];
            reactions.Take(
                new Dictionary<string, string>
                {
                    ["eventId"] = type,
                    ["type"] = type.Split(' ')[0],
                    ["scope"] = type.Split(' ')[^1],
                }
            );
            effects +=
                Boot.NoticeList is null ? 'n'
                : Boot.MailInbox is null ? 'm'
                : '-';
        }
        Assert.Equal("n----nm--", effects);
        // After a hundred newer messages the first one counts as new.
        for (int i = 0; i < 100; i++)
            reactions.Take(new Dictionary<string, string> { ["eventId"] = $"{i}", ["type"] = "unknown" });
        reactions.Take(new Dictionary<string, string> { ["eventId"] = "notice_changed", ["type"] = "notice_changed" });
        Assert.Null(Boot.NoticeList);
        Assert.Contains(driver.Log.Warnings, static line => line.Contains("new_mail", StringComparison.Ordinal));
    }

    [Fact]
    public void A_link_waits_for_the_camp_and_leads_only_to_our_own_pages()
    {
        using var camp = new OfferCamp();
        var reactions = new PushReactions();
        foreach (
            string link in (string[])
                [
                    "https://game.localhost/news",
                    "http://game.localhost/news",
                    "https://elsewhere.org/news",
                    "https://game.localhost@elsewhere.org/",
                    "file:///etc/passwd",
                    "news",
                ]
        )
        {
            reactions.Take(new Dictionary<string, string> { ["deep_link"] = link });
            camp.Driver.Game.Application.SetFocus(false);
            reactions.OpenWaitingLink();
            camp.Driver.Game.Application.SetFocus(true);
            camp.Play.SetState(GameManager.GameState.InRun);
            reactions.OpenWaitingLink();
            Assert.Equal(link == "https://game.localhost/news" ? 0 : 1, Desktop.Opened.Count);
            camp.Play.SetState(GameManager.GameState.Camp);
            reactions.OpenWaitingLink();
        }
        Assert.Equal("https://game.localhost/news", Assert.Single(Desktop.Opened).AbsoluteUri);
    }

    [Fact]
    public void The_server_hears_of_topics_only_with_the_players_consent()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(1);
        KeyValueStore store = Game.Of<KeyValueStore>();
        Assert.Equal((false, ""), (IsOn(), store.GetText("fcm_broadcast_topic_v1")));

        // Without an answer nothing counts as told.
        driver.Server.IsCut = true;
        driver.Click(settings.noticeToggle.button);
        driver.Run(1);
        Assert.Equal((true, ""), (IsOn(), store.GetText("fcm_broadcast_topic_v1")));
        driver.Server.IsCut = false;
        driver.Run(PauseSeconds);
        Assert.Equal(
            "all_live client_0_0_8_plus lang_en 1",
            $"{store.GetText("fcm_broadcast_topic_v1")} {store.GetText("fcm_client_version_topic_v1")} "
                + $"{store.GetText("fcm_language_topic_v1")} {store.GetText("fcm_language_any_topic_v1")}"
        );
        Assert.Equal(
            (42, true),
            (
                store.GetText("fcm_reward_timezone_topic_v1").Length,
                store.GetText("fcm_audience_topics_signature_v1").Contains("|all_live|", StringComparison.Ordinal)
            )
        );

        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev" });
        driver.Run(1);
        Assert.Equal("all_dev", store.GetText("fcm_broadcast_topic_v1"));

        int reports = Reports();
        driver.Click(settings.noticeToggle.button);
        driver.Run(1);
        Assert.Equal((false, reports, true), (IsOn(), Reports(), store.Has("push_notice_user_opt_out_v1")));
        foreach (
            string key in (string[])
                [
                    "broadcast_topic",
                    "client_version_topic",
                    "country_topic",
                    "language_topic",
                    "language_any_topic",
                    "reward_timezone_topic",
                    "reward_timezone_topic_uid",
                    "audience_topics_signature",
                ]
        )
            Assert.False(store.Has($"fcm_{key}_v1"), key);

        bool IsOn() => settings.noticeToggle.iconImage.picture == settings.noticeToggle.onSprite;
        int Reports() => driver.Server.Calls.Count(static call => call.Function == "mailUpdateAudience");
    }

    [Fact]
    public void A_no_right_after_a_yes_reaches_the_server_at_once()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(1);
        driver.Server.Behave(LineState.Slow);
        driver.Click(settings.noticeToggle.button);
        driver.Run(2);
        driver.Click(settings.noticeToggle.button);
        driver.Server.Behave(LineState.Calm);
        driver.Run(PauseSeconds / 2);
        Assert.False(PushNotificationConsent.IsDeliveryEnabled);
        Assert.False(Game.Of<KeyValueStore>().Has("fcm_broadcast_topic_v1"));
    }

    [Theory]
    [InlineData("ko", "lang_ko")]
    [InlineData("pt_BR", "lang_pt_br")]
    [InlineData("zh-Hant", "lang_zh_hant")]
    [InlineData("zh_TW", "lang_zh_hant")]
    [InlineData("zh-Hant-TW", "lang_zh_hans")]
    [InlineData("ru", "lang_en")]
    [InlineData("es-419", "lang_en")]
    [InlineData("es-MX", "lang_es")]
    [InlineData("", "lang_en")]
    public void Each_language_has_its_topic(string code, string topic) =>
        Assert.Equal(topic, PushTopics.ToLanguageTopicName(code));

    static TestDesktop Desktop => (TestDesktop)Game.Of<IDesktop>();
    static OutGame.Boot.PreloadSessionCache Boot => OutGame.Boot.PreloadSessionCache.Instance;
}
