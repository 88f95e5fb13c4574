/*
 * Plays a game against an in-process server and reads the events that reached the test's own
 * journal. xUnit builds the class anew for each case, so the constructor starts a fresh game,
 * signs in, syncs balances and waits for play before any test body runs. Sign-in events are
 * therefore already in the list: tests about later events either forget them first or filter by
 * event name. A watch wrapped around the server notes outgoing requests, which lets one test check
 * that telemetry stays on the machine.
 */
using System.Collections.Concurrent;
using OutGame.Analytics;
using OutGame.Auth;
using Xunit;

/// <summary>
/// A player signs in, leaves the camp and falls, or gives up, or wins: all of it can be read afterwards.
/// </summary>
public sealed class ToldRunTests : IDisposable
{
    readonly ToldEvents _told = new();
    readonly OwnServer _server = new();
    readonly Watch _line;
    readonly GameDriver _driver;

    public ToldRunTests()
    {
        // The watch has to wrap the server before the driver starts, because the driver takes the
        // handler as an argument.
        _line = new(_server);
        _driver = GameDriver.Start("1.Game", server: _line, journal: new(_told));
        // The server can get its game only now, since the driver creates it, and it needs it
        // before the sign-in below.
        _server.Game = _driver.Game;
        Save.InitializeFromLocal();
        _driver.SignIn();
        _driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        _driver.WaitForPlay();
    }

    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_sign_in_is_told_without_the_name_of_the_account()
    {
        // This is the account's own identifier. The events carry a positive number as "uid"
        // instead, and the search below looks for the identifier in the whole text of each event,
        // not just in one parameter.
        string uid = AuthRuntimeContext.Uid;
        Assert.Superset(
            new HashSet<string>
            {
                AnalyticsEvent.Login,
                AnalyticsEvent.SessionInit,
                AnalyticsEvent.CampEnter,
                RtEvent.Visit,
                RtEvent.State,
            },
            _told.Names.ToHashSet()
        );
        ToldEvent login = Assert.Single(_told.Of(AnalyticsEvent.Login));
        Assert.Equal(("auto", "1"), (login["method"], login["is_new_user"]));
        Assert.True(long.Parse(login["uid"]) > 0);
        Assert.Equal(login["uid"], _told.Of(RtEvent.Visit).Last()["uid"]);
        Assert.DoesNotContain(_told.Events, one => one.ToString().Contains(uid));
        Assert.All(_told.Events, static one =>
            Assert.InRange(one.Parameters.Count, 1, RetentionTelemetryCore.MaxTotalParams)
        );
        // Equal counts before and after Distinct mean that no event names a parameter twice.
        Assert.All(_told.Events, static one =>
            Assert.Equal(
                one.Parameters.Count,
                one.Parameters.Select(static parameter => parameter.Name).Distinct().Count()
            )
        );
    }

    [Fact]
    public void Whoever_comes_into_the_camp_tells_how_far_his_lessons_are()
    {
        // The latest arrival is taken, because only that one can be compared with what the
        // tutorial manager says now.
        ToldEvent arrival = _told.Of(AnalyticsEvent.CampEnter).Last();
        TutorialManager lessons = TutorialManager.Instance;
        Assert.Equal(
            ($"{lessons.LastCompletedStep}", $"{lessons.CompletedStepCount}"),
            (arrival["last_completed_tutorial_step"], arrival["completed_step_count"])
        );
    }

    [Theory]
    [InlineData("death", "0", "combat_defeat")]
    [InlineData("abandon", "0", "combat_defeat")]
    [InlineData("clear", "1", null)]
    public void A_run_has_one_beginning_and_one_end(string end, string success, string? cause)
    {
        // Without this, what was told during sign-in would be counted among the events of the run.
        _told.Forget();
        _driver.BeginRun();
        string run = Save.ActiveRun.runId;
        // Set after the run has begun, so its start is told with floor "0" and its end with floor
        // "3".
        Save.Progress.currentFloorInStage = 3;
        if (end == "clear")
            Run.GameClear();
        else if (end == "abandon")
            Run.GiveUpFromSettingsToKarmaShop();
        else
            Run.ActivePlayer.ForceKill();
        // Stepping stops at the first end. The further run after it gives a second end time to
        // appear, so that the check for a single one means something.
        _driver.StepUntil(() => _told.Of(AnalyticsEvent.LevelEnd).Any(), 10);
        _driver.Run(1);
        Assert.Equal(
            [("Prison", "main_001:normal:0")],
            _told.Of(AnalyticsEvent.LevelStart).Select(static one => (one["level_name"], one["stage_key"]))
        );
        ToldEvent ended = Assert.Single(_told.Of(AnalyticsEvent.LevelEnd));
        // Giving up counts as "combat_defeat" here, just as death does. Only the run event below
        // keeps the two apart, by its phase.
        Assert.Equal((success, cause, "main_001:normal:0"), (ended["success"], ended["cause"], ended["stage_key"]));
        Assert.Equal(
            [(run, "start", "0"), (run, end, "3")],
            _told.Of(RtEvent.Run).Select(static one => (one["run_id"], one["phase"], one["floor"]))
        );
        Assert.Equal(
            ["attempt", "local_applied", "confirmed"],
            _told.Of(RtEvent.Action).Select(static one => one["phase"])
        );
    }

    [Fact]
    public void Nothing_of_it_leaves_the_machine()
    {
        string session = AnalyticsEventManager.Instance.CurrentSessionId;
        Assert.NotEmpty(_line.Asked);
        Assert.Single(_line.Asked.Select(static one => one.Host).Distinct());
        // The noted text holds address, headers and body, so a session id or event name would be
        // found in any of them.
        Assert.DoesNotContain(_line.Asked, one =>
            one.Text.Contains(session) || one.Text.Contains("rt_") || one.Text.Contains("analytics")
        );
    }

    [Fact]
    public void What_somebody_could_not_pay_is_told()
    {
        // Three must be less than the price of a run, or nothing would be missing. The shortage
        // told is the price minus 3.
        Save.Server.satiety = 3;
        Run.OnStageClear();
        ToldEvent missing = Assert.Single(_told.Of(RtEvent.Cost));
        Assert.Equal(
            ("Satiety", $"{RunEntry.Price}", "3", $"{RunEntry.Price - 3}"),
            (missing["resource_id"], missing["required"], missing["available"], missing["shortage"])
        );
    }

    [Fact]
    public void Nobody_notices_that_nothing_can_be_told()
    {
        // The sink breaks only after the sign-in, so the run must still begin while its event is
        // lost with a warning.
        _told.IsBroken = true;
        _driver.BeginRun();
        Assert.Equal(GameManager.GameState.InRun, Run.CurrentState);
        Assert.Contains(_driver.Log.Warnings, static warning =>
            warning.StartsWith("[Analytics] 'level_start' is lost", StringComparison.Ordinal)
        );
    }

    /// <summary>Sees all that goes to any server.</summary>
    sealed class Watch(HttpMessageHandler server) : DelegatingHandler(server)
    {
        /// <summary>
        /// Requests may come from several threads at once, so this is a concurrent bag. It keeps no
        /// order.
        /// </summary>
        public ConcurrentBag<(string? Host, string Text)> Asked { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(
            HttpRequestMessage request,
            CancellationToken cancellationToken
        )
        {
            // Noted before it is sent, so a request that fails is seen too. Reading the body as a
            // string buffers it, which leaves it readable for the inner handler.
            Asked.Add(
                (
                    request.RequestUri?.Host,
                    $"{request.RequestUri} {request.Headers} "
                        + $"{(request.Content is { } body ? await body.ReadAsStringAsync(cancellationToken) : "")}"
                )
            );
            return await base.SendAsync(request, cancellationToken);
        }
    }
}
