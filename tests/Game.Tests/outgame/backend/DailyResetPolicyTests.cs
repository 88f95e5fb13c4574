/*
 * Checks which day a moment belongs to, when that day ends and what time it is, as far as the
 * server's headers decide it. A policy is written as a version and the moment, in milliseconds,
 * from which days begin at midnight by UTC instead of Korean time. Hear passes such headers on as
 * if they came from Url, and Start points the game at the same server, without which they would be
 * ignored. The files outlive the driver, so a test can check what is still known after a restart.
 */
using System.Globalization;
using OutGame.Backend;
using Xunit;

public sealed class DailyResetPolicyTests : IDisposable
{
    const string Url = "https://a.example/f",
        Switch = "1740787200000"; // 2025-03-01 00:00 UTC

    readonly ForgetfulFiles _files = new();
    GameDriver _driver;

    public DailyResetPolicyTests() => _driver = Start();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Korea is nine hours ahead of UTC. 19:59 is 04:59 there, so with a reset at five the day
    /// before still lasts, and 20:00 begins the next. With a switch on March 1, the day that begins
    /// on February 27 at 15:00 lasts 33 hours. A switch of 0 means that there is none, and Korean
    /// days stay.
    /// </summary>
    [Theory]
    // Days of Korea, or of a shop that opens at five.
    [InlineData("", "2025-02-27 15:00", 0, "2025-02-28", "2025-02-28 15:00")]
    [InlineData("", "2025-02-27 19:59", 5, "2025-02-27", "2025-02-27 20:00")]
    [InlineData("", "2025-02-27 20:00", 5, "2025-02-28", "2025-02-28 20:00")]
    // The last of them lasts until the first that begins at midnight by UTC.
    [InlineData("1:" + Switch, "2025-02-27 14:59", 0, "2025-02-27", "2025-02-27 15:00")]
    [InlineData("1:" + Switch, "2025-02-27 15:00", 0, "2025-02-28", "2025-03-01 00:00")]
    [InlineData("1:" + Switch, "2025-02-28 23:59", 0, "2025-02-28", "2025-03-01 00:00")]
    [InlineData("1:" + Switch, "2025-03-01 00:00", 0, "2025-03-01", "2025-03-02 00:00")]
    [InlineData("1:0", "2025-03-01 15:00", 0, "2025-03-02", "2025-03-02 15:00")]
    public void Each_moment_has_its_day(string policy, string moment, int resetHour, string key, string end)
    {
        // An empty policy counts as none. The time only has to be valid here, as each case brings
        // its own moment.
        DailyResetPolicy.ApplyServerHeaders(policy, "1", Url);
        Assert.Equal(
            (policy != "", key, Ms(end)),
            (
                DailyResetPolicy.HasServerPolicy,
                DailyResetPolicy.DayKeyAt(Ms(moment), resetHour),
                DailyResetPolicy.NextResetAt(Ms(moment), resetHour)
            )
        );
    }

    /// <summary>
    /// Version 0, a sign, a space, a third part, a switch that isn't at midnight and a version
    /// beyond 32 bits are refused. So are a switch in the year 10000 and a time so late that
    /// another day would pass the end of 9999.
    /// </summary>
    [Theory]
    [InlineData("0:0", "5")]
    [InlineData("+1:0", "5")]
    [InlineData("1: 0", "5")]
    [InlineData("1:0:0", "5")]
    [InlineData("1:1000", "5")]
    [InlineData("9999999999:0", "5")]
    [InlineData("1:253402300800000", "5")]
    [InlineData("1:0", "0")]
    [InlineData("1:0", "-5")]
    [InlineData("1:0", "253402214400001")]
    [InlineData("1:0", null)]
    [InlineData(null, "5")]
    [InlineData("1:0", "5", "https://another.example/f")]
    public void Half_a_word_or_another_servers_counts_for_nothing(string? policy, string? time, string url = Url)
    {
        long device = DailyResetPolicy.NowUtcMs;
        DailyResetPolicy.ApplyServerHeaders(policy, time, url);
        // The time stays exactly equal because the driver's clock stands still while nothing runs
        // it.
        Assert.Equal((false, device), (DailyResetPolicy.HasServerPolicy, DailyResetPolicy.NowUtcMs));
    }

    [Fact]
    public void Time_never_runs_back_and_a_near_change_of_days_stays()
    {
        long start = Ms("2025-02-20 00:00");
        Hear("2:" + Switch, start);
        _driver.Run(2);
        // The server's time goes on with the driver's clock. Ten milliseconds are allowed because
        // the driver moves in steps.
        Assert.InRange(DailyResetPolicy.NowUtcMs, start + 2000, start + 2010);
        // An earlier time under the same policy is ignored, so the clock keeps its 2000
        // milliseconds.
        Hear("2:" + Switch, start + 1000);
        Assert.InRange(DailyResetPolicy.NowUtcMs, start + 2000, start + 2010);
        // An older policy, or the same with other days, isn't even believed the time.
        Hear("1:" + Switch, start + 90_000);
        Hear("2:0", start + 90_000);
        Assert.InRange(DailyResetPolicy.NowUtcMs, start + 2000, start + 2010);

        // The switch may still be moved from March 1 to March 3, as it is more than a week away.
        Hear("3:" + Ms("2025-03-03 00:00"), start + 90_000);
        Assert.Equal("2025-03-01", DailyResetPolicy.DayKeyAt(Ms("2025-03-01 12:00"), 0));
        // Now the switch is only a day away, so even a newer version can't call it off. Its time
        // is dropped with it, or the clock would jump to March 2.
        Hear("4:0", Ms("2025-03-02 00:00"));
        Assert.InRange(DailyResetPolicy.NowUtcMs, start + 90_000, start + 90_010);

        // The days are known at the next start, and the time only when the server has told it again.
        _driver.Dispose();
        _driver = Start();
        Assert.True(DailyResetPolicy.HasServerPolicy);
        Assert.Equal(_driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds(), DailyResetPolicy.NowUtcMs);
        // The stored policy belongs to the server that sent it and doesn't count for another.
        BackendEndpoints.SetRuntimeOverride("https://another.example");
        Assert.False(DailyResetPolicy.HasServerPolicy);
    }

    /// <summary>
    /// 84,600,000 ms are 23.5 hours, which round up to 24 and so to one day and no hours. One
    /// millisecond more than a day makes a day and an hour, and a negative span gives zeros.
    /// </summary>
    [Theory]
    [InlineData(3_600_000, 0, 1)]
    [InlineData(84_600_000, 1, 0)]
    [InlineData(86_400_001, 1, 1)]
    [InlineData(-5, 0, 0)]
    public void Hours_are_rounded_up(long ms, int days, int hours) =>
        Assert.Equal((days, hours), DailyResetPolicy.DaysAndHours(TimeSpan.FromMilliseconds(ms)));

    /// <summary>Whatever its own clock says, and whoever asks.</summary>
    [Fact]
    public void A_device_goes_by_the_time_of_its_server()
    {
        long ahead = _driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds() + 3 * DailyResetPolicy.DayMs;
        // Begins one millisecond before the server's time, so by the device's clock it is still
        // three days off.
        var news = new NoticeData { startAtMs = ahead - 1, endAtMs = ahead + DailyResetPolicy.DayMs };
        Assert.False(news.IsActive());
        Hear("1:0", ahead);
        Assert.True(news.IsActive());
        // Brings in a far older time, which must not win over the one from the headers.
        DailyQuestClientTime.SyncServerClock(1, 540);
        Assert.Equal(
            [ahead, ahead, ahead],
            [
                (long)DailyQuestClientTime.GetEstimatedServerUtcNowMs(),
                OutGame.IAP.LimitedPackageCampService.GetServerNowEpochMs(),
                (long)BorderBlockadeService.Instance.GetEstimatedServerUtcNowMs(),
            ]
        );
    }

    static void Hear(string policy, long timeMs) => DailyResetPolicy.ApplyServerHeaders(policy, $"{timeMs}", Url);

    /// <summary>
    /// Reads the moment as UTC in a fixed culture, so the cases don't depend on the machine that
    /// runs them.
    /// </summary>
    static long Ms(string moment) =>
        DateTimeOffset
            .Parse(moment, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal)
            .ToUnixTimeMilliseconds();

    GameDriver Start()
    {
        var driver = GameDriver.Start("dim", files: _files);
        // Set after each start, so the driver after a restart belongs to the same server as the
        // stored policy.
        BackendEndpoints.SetRuntimeOverride("https://a.example");
        return driver;
    }
}
