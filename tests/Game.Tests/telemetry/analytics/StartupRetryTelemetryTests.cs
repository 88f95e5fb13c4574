/*
 * Checks how start-up reports turn unknown values into parameters, and that an unfinished sign-in
 * is reported by the next game. The second test runs two games on the same files, since the mark
 * has to outlive the first one.
 */
using OutGame.Analytics;
using Xunit;

public sealed class StartupRetryTelemetryTests
{
    [Fact]
    public void Each_report_tells_where_it_happened_and_leaves_out_what_nobody_knows()
    {
        var told = new ToldEvents();
        using var driver = GameDriver.Start(journal: new(told));
        driver.Step();
        told.Forget();
        // Each odd argument has its own rule: an empty mode becomes "none", 70 letters are cut to
        // 64, and the nulls and the duration of -1 leave no parameter between "success" and
        // "scene".
        StartupRetryTelemetry.RetryActionResult("title", "", new string('x', 70), success: true, null, -1, null);
        ToldEvent result = Assert.Single(told.Events);
        Assert.Equal(
            [
                "surface",
                "mode",
                "caller",
                "success",
                "scene",
                "net_reach",
                "elapsed_ms_since_launch",
                "event_occurred_at_ms",
            ],
            result.Parameters.Take(8).Select(static one => one.Name)
        );
        Assert.Equal(
            ("none", 64, "ground", "local"),
            (result["mode"], result["caller"]?.Length, result["scene"], result["net_reach"])
        );
        // Zero is a known duration and is told, unlike the -1 above.
        StartupRetryTelemetry.RetryActionResult("title", "", "", success: true, null, 0, null);
        Assert.Equal("0", told.Events[1]["duration_ms"]);
        // Here -1 is passed on as it is, so leaving out negatives is not a rule for all of these
        // reports.
        StartupRetryTelemetry.StartupGateResult("late", "", timedOut: true, -1, offline: false);
        Assert.Equal("-1", told.Events[2]["elapsed_ms"]);
    }

    [Fact]
    public void A_sign_in_that_the_last_game_did_not_end_is_told_once()
    {
        var told = new ToldEvents();
        var files = new ForgetfulFiles();
        // The first game is disposed with its mark still set. It has no journal of the test, so
        // only the second game's events are counted.
        using (GameDriver.Start(files: files))
            StartupRetryTelemetry.MarkAuthStagePending(null);
        using var driver = GameDriver.Start(files: files, journal: new(told));
        driver.Step();
        StartupRetryTelemetry.ReportPreviousAuthAbandonedIfAny();
        // The first report uses the mark up, so this one tells nothing.
        StartupRetryTelemetry.ReportPreviousAuthAbandonedIfAny();
        Assert.Equal("none", Assert.Single(told.Of(AnalyticsEvent.PreviousAuthAbandoned))["stage"]);
    }
}
