/*
 * Checks which day a moment belongs to, when that day ends, and which server headers may change
 * either. ApplyServerHeaders takes a policy, "version:moment of the switch", together with the
 * server's time; DayKeyAt, NextResetAt and NowUtcMs then answer from what was accepted. That state
 * is static, so each test begins with a driver of its own and sets the server's address before any
 * header is heard. The accepted policy outlives a restart through the files, the time does not.
 */
using System.Globalization;
using OutGame.Backend;
using Xunit;

public sealed class DailyResetPolicyTests : IDisposable
{
    const string Url = "https://a.example/f",
        Switch = "1740787200000"; // 2025-03-01 00:00 UTC

    /// <summary>
    /// Shared by all drivers of one test, so that a second start finds what the first has stored.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    GameDriver _driver;

    public DailyResetPolicyTests() => _driver = Begin();

    static long Start => Ms("2025-02-20 00:00");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Korea is nine hours ahead of UTC: 15:00 UTC is midnight there, and 20:00 is five in the
    /// morning. With the switch, the day that begins on 27 February at 15:00 lasts 33 hours, until
    /// 1 March 00:00 UTC. A switch of 0 means that days stay Korean.
    /// </summary>
    [Theory]
    // Days begin at midnight in Korea, and for a shop at five.
    [InlineData("", "2025-02-27 15:00", 0, "2025-02-28", "2025-02-28 15:00")]
    [InlineData("", "2025-02-27 19:59", 5, "2025-02-27", "2025-02-27 20:00")]
    [InlineData("", "2025-02-27 20:00", 5, "2025-02-28", "2025-02-28 20:00")]
    // The last Korean day lasts until the first one that begins at midnight by UTC.
    [InlineData("1:" + Switch, "2025-02-27 14:59", 0, "2025-02-27", "2025-02-27 15:00")]
    [InlineData("1:" + Switch, "2025-02-27 15:00", 0, "2025-02-28", "2025-03-01 00:00")]
    [InlineData("1:" + Switch, "2025-02-28 23:59", 0, "2025-02-28", "2025-03-01 00:00")]
    [InlineData("1:" + Switch, "2025-03-01 00:00", 0, "2025-03-01", "2025-03-02 00:00")]
    [InlineData("1:0", "2025-03-01 15:00", 0, "2025-03-02", "2025-03-02 15:00")]
    public void Each_moment_has_its_day(string policy, string moment, int resetHour, string key, string end)
    {
        DailyResetPolicy.ApplyServerHeaders(policy, "1", Url);
        Assert.Equal(policy != "", DailyResetPolicy.HasServerPolicy);
        Assert.Equal(key, DailyResetPolicy.DayKeyAt(Ms(moment), resetHour));
        Assert.Equal(Ms(end), DailyResetPolicy.NextResetAt(Ms(moment), resetHour));
    }

    /// <summary>
    /// Each row spoils one thing: the version, the form, the switch, the time or the address.
    /// 9999999999 doesn't fit an int. 253402300800000 is the first moment of the year 10000, beyond
    /// DateTimeOffset, and the time 253402214400001 is less than a day before it.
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
    public void Unreadable_policies_and_those_of_another_server_change_nothing(
        string? policy,
        string? time,
        string url = Url
    )
    {
        // Noted before the call, because a refused header must leave the device's clock in use.
        // The game doesn't step in between, so both readings can be equal.
        long device = DailyResetPolicy.NowUtcMs;
        DailyResetPolicy.ApplyServerHeaders(policy, time, url);
        Assert.Equal((false, device), (DailyResetPolicy.HasServerPolicy, DailyResetPolicy.NowUtcMs));
    }

    [Fact]
    public void Time_never_runs_back()
    {
        Hear("2:" + Switch, Start);
        _driver.Run(2);
        AssertIsNow(Start + 2000);
        // This time lies a second behind what the clock has reached. The policy is the same and
        // valid, but the clock keeps its 2000 ms.
        Hear("2:" + Switch, Start + 1000);
        AssertIsNow(Start + 2000);
    }

    [Theory]
    [InlineData("1:" + Switch)]
    [InlineData("2:0")]
    public void From_an_older_policy_or_the_same_with_other_days_not_even_the_time_is_taken(string policy)
    {
        Hear("2:" + Switch, Start);
        // The time would put the clock 90 seconds ahead. It must stay at Start, which shows that
        // the whole header was refused and not only its policy.
        Hear(policy, Start + 90_000);
        AssertIsNow(Start);
    }

    [Fact]
    public void A_change_of_days_that_was_announced_stays_when_it_is_near()
    {
        Hear("2:" + Switch, Start);
        Hear("3:" + Ms("2025-03-03 00:00"), Start + 90_000);
        Assert.Equal("2025-03-01", DailyResetPolicy.DayKeyAt(Ms("2025-03-01 12:00"), 0));
        // The clock ends at Start + 90 000, so the time that came with version 3 was taken, while
        // this header's was not.
        Hear("4:0", Ms("2025-03-02 00:00"));
        AssertIsNow(Start + 90_000);
    }

    [Fact]
    public void The_next_start_knows_the_days_of_its_server_and_not_yet_its_time()
    {
        Hear("2:" + Switch, Start);
        _driver.Dispose();
        _driver = Begin();
        Assert.True(DailyResetPolicy.HasServerPolicy);
        // Until a header is heard in this run, the time is that of the device, though the stored
        // policy already counts.
        Assert.Equal(_driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds(), DailyResetPolicy.NowUtcMs);
        // A stored policy belongs to the server that sent it and doesn't count for another
        // address.
        BackendEndpoints.SetRuntimeOverride("https://another.example");
        Assert.False(DailyResetPolicy.HasServerPolicy);
    }

    [Fact]
    public void A_device_goes_by_the_time_of_its_server()
    {
        // The server is three days ahead of the device. The notice starts one millisecond before
        // the server's time, so it is active only for those who go by that.
        long ahead = _driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds() + 3 * DailyResetPolicy.DayMs;
        var news = new NoticeData { startAtMs = ahead - 1, endAtMs = ahead + DailyResetPolicy.DayMs };
        Assert.False(news.IsActive());
        Hear("1:0", ahead);
        Assert.True(news.IsActive());
        // The 1 given here must not displace the time from the header: all three services still
        // have to report the same moment.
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

    /// <summary>The clock moves on by whole steps of the game, of about 8 ms.</summary>
    static void AssertIsNow(long expected) => Assert.InRange(DailyResetPolicy.NowUtcMs, expected, expected + 10);

    static void Hear(string policy, long timeMs) => DailyResetPolicy.ApplyServerHeaders(policy, $"{timeMs}", Url);

    /// <summary>
    /// Without AssumeUniversal the text would be read in the time zone of the machine, and results
    /// would differ from one to another.
    /// </summary>
    static long Ms(string moment) =>
        DateTimeOffset
            .Parse(moment, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal)
            .ToUnixTimeMilliseconds();

    GameDriver Begin()
    {
        var driver = GameDriver.Start("dim", files: _files);
        BackendEndpoints.SetRuntimeOverride("https://a.example");
        return driver;
    }
}
