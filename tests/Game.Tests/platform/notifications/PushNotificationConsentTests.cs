/*
 * Clicks the notice toggle in the settings popup and compares what it shows with the topics kept
 * in the KeyValueStore. A topic is written there after the server's answer, while the toggle
 * changes at once, so the two may differ for a while. The constructor opens the popup in a running
 * camp, and Toggle leaves a second for the answer.
 */
using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>The server tells players of news by topics, and keeps those of a player only with his consent.</summary>
public sealed class PushNotificationConsentTests : IDisposable
{
    /// <summary>
    /// The tests rely on a failed report being repeated within this time.
    /// </summary>
    const float LongestPauseSeconds = 30;

    readonly OfferCamp _camp = new();
    readonly SettingsPopupUI _settings;

    public PushNotificationConsentTests()
    {
        _settings = Popups.Open<SettingsPopupUI>();
        Driver.Run(1);
    }

    GameDriver Driver => _camp.Driver;
    KeyValueStore Store => Game.Of<KeyValueStore>();
    /// <summary>
    /// Reads the picture on the toggle, which is what the player sees, and not the stored consent.
    /// </summary>
    bool IsOn => _settings.noticeToggle.iconImage.picture == _settings.noticeToggle.onSprite;

    public void Dispose() => _camp.Dispose();

    [Fact]
    public void Topics_count_as_told_only_once_the_server_has_answered()
    {
        Assert.Equal((false, ""), (IsOn, Topic("broadcast")));
        Driver.Server.IsCut = true;
        Toggle();
        // The toggle already shows yes, but the dead line has kept the report from being answered,
        // so no topic is stored.
        Assert.Equal((true, ""), (IsOn, Topic("broadcast")));
        Driver.Server.IsCut = false;
        Driver.Run(LongestPauseSeconds);
        Assert.Equal("all_live", Topic("broadcast"));
        Assert.Equal("client_0_0_8_plus", Topic("client_version"));
        Assert.Equal(("lang_en", "1"), (Topic("language"), Topic("language_any")));
        Assert.Equal(42, Topic("reward_timezone").Length);
        Assert.Contains("|all_live|", Store.GetText("fcm_audience_topics_signature_v1"), StringComparison.Ordinal);
    }

    [Fact]
    public void A_developer_hears_what_is_told_to_developers()
    {
        Toggle();
        // The channel changes while consent stands, and the new topic follows without another
        // click.
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev" });
        Driver.Run(1);
        Assert.Equal("all_dev", Topic("broadcast"));
    }

    [Fact]
    public void Whoever_takes_his_consent_back_leaves_no_topic_behind()
    {
        Toggle();
        Assert.Equal("all_live", Topic("broadcast"));
        int reports = Reports();
        Toggle();
        // Taking consent back sends no further audience report, and the refusal itself is stored.
        Assert.Equal((false, reports, true), (IsOn, Reports(), Store.Has("push_notice_user_opt_out_v1")));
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
            Assert.False(Store.Has($"fcm_{key}_v1"), key);

        // Counts the calls that report the player's topics, whatever became of them.
        int Reports() => Driver.Server.Calls.Count(static call => call.Function == "mailUpdateAudience");
    }

    [Fact]
    public void A_no_right_after_a_yes_reaches_the_server_at_once()
    {
        // The slow line keeps the answer to the yes on its way while the no is clicked two seconds
        // later. That late answer must not bring the topic back.
        Driver.Server.Behave(LineState.Slow);
        Driver.Click(_settings.noticeToggle.button);
        Driver.Run(2);
        Driver.Click(_settings.noticeToggle.button);
        Driver.Server.Behave(LineState.Calm);
        // Half the longest pause is too short to count on the regular repetition, so the no has to
        // get through on its own.
        Driver.Run(LongestPauseSeconds / 2);
        Assert.False(PushNotificationConsent.IsDeliveryEnabled);
        Assert.False(Store.Has("fcm_broadcast_topic_v1"));
    }

    void Toggle()
    {
        Driver.Click(_settings.noticeToggle.button);
        Driver.Run(1);
    }

    /// <summary>
    /// A topic that isn't stored reads as an empty text, which the tests compare with "".
    /// </summary>
    string Topic(string name) => Store.GetText($"fcm_{name}_topic_v1");
}
