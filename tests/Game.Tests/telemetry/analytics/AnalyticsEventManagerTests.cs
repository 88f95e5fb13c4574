/*
 * Checks sessions, visits and the copy of events for an attribution service, in a game whose wall
 * clock the tests move by hand. Clock, files and journal belong to the test and not to the driver,
 * so a test can dispose one game and start another that finds the same files and adds to the same
 * list of events. Breaks are made by pausing the application, moving the clock and resuming.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using Xunit;

public sealed class AnalyticsEventManagerTests : IDisposable
{
    readonly ToldEvents _told = new();
    /// <summary>
    /// Tests move Begin instead of waiting, so lengths come out exact.
    /// </summary>
    readonly WallClock _clock = new(new(2026, 3, 1, 12, 0, 0, TimeSpan.Zero));
    readonly AnalyticsJournal _journal;
    readonly ForgetfulFiles _files = new();
    GameDriver _driver;

    public AnalyticsEventManagerTests()
    {
        _journal = new(_told);
        _driver = Start();
    }

    static AnalyticsEventManager Analytics => AnalyticsEventManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_break_of_half_an_hour_ends_the_session_and_a_shorter_one_does_not()
    {
        // The limit itself ends a session: 1800 seconds do, 1799 do not.
        TimeSpan longBreak = TimeSpan.FromMinutes(30),
            shortBreak = longBreak - TimeSpan.FromSeconds(1);
        string first = Analytics.CurrentSessionId;
        Application application = _driver.Game.Application;
        // Both at once are one break.
        application.SetFocus(false);
        // Focus and pause overlap here, yet the list of visits at the end has one "background" and
        // one "foreground" for them.
        application.SetPaused(true);
        _clock.Begin += shortBreak;
        application.SetPaused(false);
        application.SetFocus(true);
        Assert.Equal(first, Analytics.CurrentSessionId);
        application.SetPaused(true);
        _clock.Begin += longBreak;
        application.SetPaused(false);
        Assert.NotEqual(first, Analytics.CurrentSessionId);
        // The end is told on return, under the id of the session that is over and not of the new
        // one.
        ToldEvent ended = Assert.Single(_told.Of(AnalyticsEvent.SessionEnd));
        // 1799 + 1800 = 3599 seconds. The clock moves only during breaks, so the whole session was
        // background and engagement is 0.
        string both = $"{(shortBreak + longBreak).TotalSeconds}";
        Assert.Equal(
            (first, both, both, "0"),
            (
                ended["session_id"],
                ended["total_session_sec"],
                ended["background_time_sec"],
                ended["engagement_time_sec"]
            )
        );
        Assert.Equal(
            ["cold_start", "background", "foreground", "background", "foreground"],
            _told.Of(RtEvent.Visit).Select(static one => one["phase"])
        );
    }

    [Fact]
    public void No_event_can_replace_what_all_events_tell()
    {
        var core = new RetentionTelemetryCore(
            () => "",
            () => 1,
            () => 0,
            Analytics.LogEvent,
            new InMemoryRetentionTelemetryStore()
        );
        // The account is created at 1, which is also what the core's clock returns, so its age is
        // zero and its events are not held back.
        core.BindOwner("ann", 1);
        ReleaseChannelContext.ResolveWithDefaultAfterLoadFailure();
        // Without a payload the event carries only the common parameters. Their number must be
        // just what the total limit leaves beside a full payload.
        core.Emit(RtEvent.State, null, null);
        IReadOnlyList<AnalyticsParam> common = _told.Events[^1].Parameters;
        Assert.Equal(RetentionTelemetryCore.MaxTotalParams - RetentionTelemetryCore.MaxPayloadParams, common.Count);
        // A payload that uses the name of a common parameter is refused whole.
        Assert.All(common, one =>
            Assert.Equal(RtEmitOutcome.Invalid, core.Emit(RtEvent.State, new RtPayload().Add(one.Name, 1), null))
        );
    }

    [Fact]
    public void A_clock_that_is_set_back_changes_no_length()
    {
        _driver.Game.Application.SetPaused(true);
        // Going back two hours must count neither as negative nor as extra time. What remains is
        // the second break, 40 minutes or 2400 seconds.
        _clock.Begin -= TimeSpan.FromHours(2);
        _driver.Game.Application.SetPaused(false);
        _driver.Game.Application.SetPaused(true);
        _clock.Begin += TimeSpan.FromMinutes(40);
        _driver.Game.Application.SetPaused(false);
        Assert.Equal("2400", Assert.Single(_told.Of(AnalyticsEvent.SessionEnd))["background_time_sec"]);
    }

    [Fact]
    public void A_game_that_begins_anew_is_the_same_visit()
    {
        string session = Analytics.CurrentSessionId;
        Analytics.LogTutorialFullBegin("a", AnalyticsTutorialName.Onboarding, 3);
        // A quit after a restart request does not end the session: no session end is among the
        // names below. The plain quit at the end of the test does tell one.
        _driver.Game.Application.Restart("ground");
        _driver.Ask(_ => _driver.Game.Application.Quit());
        _driver.Dispose();
        _clock.Begin += TimeSpan.FromSeconds(5);
        _driver = Start();
        // The same tutorial begins again in the second game, but the names below show it told
        // once.
        Analytics.LogTutorialFullBegin("a", AnalyticsTutorialName.Onboarding, 3);
        SaveLoadDataManager.Instance.IncrementLaunchCountOncePerProcess();
        Assert.Equal(session, Analytics.CurrentSessionId);
        Assert.Equal(["rt_visit", "tutorial_begin", "tutorial_full_begin"], _told.Names);
        Assert.True(_journal.Now >= TimeSpan.FromSeconds(5));
        _driver.Ask(_ => _driver.Game.Application.Quit());
        Assert.Equal(AnalyticsEvent.SessionEnd, _told.Names.Last());
    }

    [Fact]
    public void A_page_outside_the_game_that_was_never_closed_does_not_join_later_visits()
    {
        // Nothing closes this flow. The restarted game must not take it over, so its later visit
        // says "0".
        RetentionTelemetry.BeginExternalFlow();
        _driver.Game.Application.Restart("ground");
        _driver.Ask(_ => _driver.Game.Application.Quit());
        _driver.Dispose();
        _driver = Start();
        _driver.Game.Application.SetPaused(true);
        _driver.Game.Application.SetPaused(false);
        Assert.Equal("0", _told.Of(RtEvent.Visit).Last()["external_flow"]);
    }

    [Fact]
    public void What_others_count_by_themselves_is_refused()
    {
        foreach (string name in (string[])["purchase", "session_start", "airbridge.anything"])
            Analytics.LogMirroredEvent(name);
        Assert.Equal(3, _driver.Log.Warnings.Count);
        Assert.DoesNotContain(_told.Names, static name => name is "purchase" or "session_start");
    }

    [Fact]
    public void The_copy_for_others_has_the_same_time_and_not_the_account()
    {
        var others = new ToldAttribution();
        _driver.Game.Add<IAttributionService>(others);
        Analytics.LogLogin("guest", true, "ann");
        // This event reaches the journal but not the other service, whose single event is the
        // login.
        Analytics.LogMirroredEvent(AnalyticsEvent.IapPurchaseVerified, []);
        (string name, IReadOnlyDictionary<string, object> values) = Assert.Single(others.Events);
        // The copy keeps typed values, so the flag is the number 1 and not the text "1".
        Assert.Equal(
            ("login", "guest", 1L, false),
            (name, values["method"], values["is_new_user"], values.ContainsKey("uid"))
        );
        Assert.Equal(_told.Of("login").Single()["event_occurred_at_ms"], $"{values["event_occurred_at_ms"]}");
        Assert.Single(_told.Of(AnalyticsEvent.IapPurchaseVerified));
    }

    [Fact]
    public void The_first_camp_knows_how_long_its_player_has_waited()
    {
        Analytics.RecordTitleSceneTime();
        _clock.Begin += TimeSpan.FromSeconds(7);
        Analytics.RecordCampTime();
        // A later camp must not change the first measurement, which stays at 7 and does not become
        // 107.
        _clock.Begin += TimeSpan.FromSeconds(100);
        Analytics.RecordCampTime();
        Assert.Equal(7, Analytics.GetTimeTitleToCampSeconds());
        Assert.Null(Analytics.GetCloudsaveSyncMilliseconds());
    }

    /// <summary>
    /// A second call acts as the next launch on the same device, because files, clock and journal
    /// are passed on.
    /// </summary>
    GameDriver Start() => GameDriver.Start("ground", files: _files, wallClock: _clock, journal: _journal);
}
