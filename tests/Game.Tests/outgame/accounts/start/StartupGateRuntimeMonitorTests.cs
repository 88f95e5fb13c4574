/*
 * Checks when a running game asks the startup gate again and which answers make it restart.
 * RecordBootResult stands for what the start has learned: the address to ask and, if the gate
 * answered, the revisions already known. Check then runs the monitor's routine at a safe point,
 * and the tests count the requests or look at whether a restart is pending. A scripted server
 * fixes the answers in their order, while the test over several starts shares a disk.
 */
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

public sealed class StartupGateRuntimeMonitorTests
{
    const string Address = "https://gate.example/startup-gate-prod.json";

    [Fact]
    public void A_floor_asks_once_a_minute_and_the_end_of_a_run_always()
    {
        // One answer more than the three requests expected, so a needless question would show in
        // the count and not fail for want of an answer.
        var server = new ScriptedServer().Answer("{}").Answer("{}").Answer("{}").Answer("{}");
        using GameDriver driver = GameDriver.Start(server: server);
        Check(driver, "checkpoint");
        Assert.Empty(server.Requests); // No start has told where to ask.
        StartupGateRuntimeMonitor.RecordBootResult(null, Address);
        Check(driver, "checkpoint");
        // Thirty seconds after the first question a checkpoint stays silent, but the end of a
        // stage asks regardless of the time. Sixty seconds after that one, a checkpoint may ask
        // again.
        driver.Run(30);
        Check(driver, "checkpoint");
        Assert.Single(server.Requests);
        Check(driver, "gateway_stage_clear");
        Assert.Equal(2, server.Requests.Count);
        driver.Run(60);
        Check(driver, "checkpoint");
        Assert.Equal(3, server.Requests.Count);
    }

    /// <summary>Content that came before this game has begun is no news to it.</summary>
    [Theory]
    [InlineData(5, 3, 5, false)]
    [InlineData(5, 3, 6, true)]
    [InlineData(0, 0, 0, false)]
    public void Only_newer_content_begins_the_game_anew(int runtime, int forced, int later, bool restarts)
    {
        using GameDriver driver = GameDriver.Start(
            server: new ScriptedServer().Answer($$"""{"forceRestartRevision":{{later}}}""")
        );
        // Both recorded revisions count as known. In the first row 5 is above the forced 3 but not
        // above the runtime 5, so nothing restarts; 6 is above both.
        StartupGateRuntimeMonitor.RecordBootResult(
            StartupGateResult.Passed(new() { runtimeRevision = runtime, forceRestartRevision = forced }),
            Address
        );
        Check(driver, "checkpoint");
        Assert.Equal(restarts, StartupGateRuntimeMonitor.IsBlockingRestartPending);
    }

    [Fact]
    public void While_the_start_still_waits_for_the_gate_the_camp_does_not_ask_it_again()
    {
        var server = new ScriptedServer()
            .Answer("""{"forceRestartRevision":3}""")
            .Answer("""{"forceRestartRevision":3}""");
        using GameDriver driver = GameDriver.Start(server: server);
        // The start's question is under way for two seconds. The delay is then lifted, so a second
        // question from the camp would be answered at once and be counted.
        driver.Server.DelaySeconds = 2;
        Task start = StartupGateRuntimeMonitor.AskBesideGame();
        driver.Run(0.1f);
        driver.Server.DelaySeconds = 0;
        Check(driver, "camp");
        driver.StepUntil(() => start.IsCompleted, maxSeconds: 3);
        Assert.Equal((1, false), (server.Requests.Count, StartupGateRuntimeMonitor.IsBlockingRestartPending));
    }

    /// <summary>The gate doesn't answer at any start, and then answers in the first run.</summary>
    [Fact]
    public void Nobody_begins_anew_twice_for_the_same_content()
    {
        var disk = new ForgetfulFiles();
        foreach ((int revision, bool restarts) in new[] { (1, true), (1, false), (2, true) })
        {
            // Each turn has a new server, so only the disk can remember that revision 1 has
            // already caused a restart. Revision 2 is newer and causes another.
            var server = new OwnServer();
            using GameDriver driver = GameDriver.Start("1.Game", files: disk, server: server);
            driver.Ask(_ => server.ReplaceStartupGate($$"""{"forceRestartRevision":{{revision}}}"""));
            driver.WaitForPlay();
            StartupGateRuntimeMonitor.RecordBootResult(
                StartupGateResult.SoftPassedTransient(StartupGateFailureReason.NetworkFailed),
                BackendEndpoints.Url("startup-gate-prod.json")
            );
            Check(driver, "checkpoint");
            driver.Step();
            Assert.Equal(restarts, TransitionCanvasManager.Instance.IsNetworkDisconnectOpen);
        }
    }

    [Fact]
    public void Whoever_starts_without_a_line_keeps_the_content_of_his_last_start()
    {
        using GameDriver driver = GameDriver.Start(
            server: new ScriptedServer()
                .Answer("""{"forceRestartRevision":3}""")
                .Answer("""{"forceRestartRevision":4}""")
        );
        StartupGateRuntimeMonitor.RecordBootResult(
            StartupGateResult.Passed(new() { forceRestartRevision = 3 }),
            Address
        );
        foreach (bool restarts in new[] { false, true })
        {
            // A failed start brings no revision of its own. If it wiped out the recorded 3, the
            // first answer, again 3, would restart the game; only the second answer, 4, may.
            StartupGateRuntimeMonitor.RecordBootResult(
                StartupGateResult.SoftPassedTransient(StartupGateFailureReason.NetworkFailed),
                Address
            );
            Check(driver, "checkpoint");
            Assert.Equal(restarts, StartupGateRuntimeMonitor.IsBlockingRestartPending);
        }
    }

    static void Check(GameDriver driver, string source)
    {
        // The check is a routine that needs the game's steps to go on, so it is run on a component
        // of the scene and stepped to its end before the caller looks at the outcome.
        Engine.Routine check = driver
            .Find<TransitionCanvasManager>()
            .Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint(source));
        driver.StepUntil(() => check.HasEnded, maxSeconds: 9);
    }
}
