/*
 * Checks what a festival song pays, against a server whose clock the tests move by hand. A test
 * looks up the running festival with Festival, opens a run with Begin, lets time pass and closes
 * the run with Settle, whose answer carries the amount granted and the balance. Begin and Settle
 * have to name the same festival and run, because the time between the two decides what is paid.
 * The expected amounts also depend on the difficulty, on how the song ended and on a limit of 1200
 * a day.
 */
using Microsoft.Extensions.Time.Testing;
using Xunit;

public sealed class FestivalSongsTests
{
    const double SongSeconds = 72;

    /// <summary>
    /// Seconds until the song is settled, how it ended, what the device says was played, and what that pays.
    /// </summary>
    [Theory]
    [InlineData(1, 80, "completed", SongSeconds, 400)]
    [InlineData(5, 80, "completed", SongSeconds, 600)]
    [InlineData(5, 40, "completed", SongSeconds, 0)]
    [InlineData(5, 80, "completed", 36, 0)]
    [InlineData(3, 80, "defeated", 36, 150)]
    [InlineData(3, 18, "defeated", SongSeconds, 75)]
    [InlineData(3, 80, "defeated", -5, 0)]
    [InlineData(3, 80, "camp_return", SongSeconds, 0)]
    [InlineData(5, -3600, "completed", SongSeconds, 600)]
    public async Task The_server_pays_by_its_own_clock(
        int difficulty,
        double seconds,
        string reason,
        double elapsed,
        int paid
    )
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        GenericEventStatus festival = await Festival(account);
        await Begin(account, festival, "a", difficulty);
        // The row with -3600 seconds turns the clock back by 60 minutes between begin and end, and
        // the song must still pay its full 600.
        account.WaitMinutes(seconds / 60);
        // A repeated begin doesn't begin anew, nor does a second end count.
        Assert.True((await Begin(account, festival, "a", difficulty)).idempotent);
        // The shorter of the two times counts after a defeat. At difficulty 3, a claim of 36
        // seconds out of 72 pays 150 though 80 have passed, and a claim of 72 pays 75 when 18 have
        // passed. A claim below zero pays nothing.
        GenericEventResponse settled = await Settle(account, festival, "a", reason, elapsed);
        Assert.Equal(
            (true, false, paid, paid),
            (settled.ok, settled.idempotent, settled.confirmedMinigameGrantedAmount, (int)settled.status.balance)
        );
        // The second end makes the best claim there is, so a run that was settled for 0 would show
        // at once if it could be raised afterwards. What remains of the day is 1200 less the first
        // payment, for example 800 after 400.
        settled = await Settle(account, festival, "a", "completed", SongSeconds);
        Assert.Equal(
            (true, paid, 1200 - paid),
            (settled.idempotent, settled.confirmedMinigameGrantedAmount, settled.status.minigameRemaining)
        );
    }

    [Fact]
    public async Task A_song_is_paid_though_the_clock_was_set_back_meanwhile()
    {
        var clock = new ClockSetBack();
        await using OneAccount account = await OneAccount.Start(clock: clock);
        // Without this mark the server refuses to begin the song, as the first row of
        // Only_songs_that_are_open_begin shows.
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        GenericEventStatus festival = await Festival(account);
        await Begin(account, festival, "a", 1);
        clock.Advance(TimeSpan.FromSeconds(80));
        // 80 seconds have passed, but the time of day now shows 80 - 30 = 50, less than the 72 of
        // the song. The full 400 can't come from comparing times of day alone.
        clock.Back = TimeSpan.FromSeconds(30);
        Assert.Equal(
            400,
            (await Settle(account, festival, "a", "completed", SongSeconds)).confirmedMinigameGrantedAmount
        );
    }

    [Fact]
    public async Task Songs_pay_until_the_day_is_full_and_again_tomorrow()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        GenericEventStatus festival = await Festival(account);
        Assert.Equal(600, await Play("a"));
        Assert.Equal(600, await Play("b"));
        // Two songs at difficulty 5 make 2 * 600 = 1200, which fills the day, so the third is
        // settled without pay.
        Assert.Equal(0, await Play("c"));
        account.WaitDays(1);
        Assert.Equal(600, await Play("d"));
        // The limit starts afresh with the day while the balance is kept: 600 + 600 + 0 + 600 =
        // 1800.
        Assert.Equal(3 * 600, (await Festival(account)).balance);

        // Every call needs a run name of its own, or the server would take it for a repetition.
        // Two minutes are more than the 72 seconds of the song, so the clock is no reason for a
        // smaller payment.
        async Task<int> Play(string run)
        {
            await Begin(account, festival, run, 5);
            account.WaitMinutes(2);
            return (await Settle(account, festival, run, "completed", SongSeconds)).confirmedMinigameGrantedAmount;
        }
    }

    [Fact]
    public async Task Songs_of_the_last_evening_are_paid_however_late_and_none_begins_any_more()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        GenericEventStatus festival = await Festival(account);
        // Both runs have to begin before the festival ends, as nothing can be begun afterwards. At
        // difficulty 1 they come to 800 together, which stays below the limit of a day.
        foreach (string run in new[] { "soon", "late" })
            await Begin(account, festival, run, 1);
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(festival.endsAtUtcMs));
        Assert.DoesNotContain(
            (await account.Ask<GenericEventResponse>("gameGenericEventGetActiveEvents")).events,
            one => one.resourceId == festival.resourceId
        );
        Assert.Equal(
            400,
            (await Settle(account, festival, "soon", "completed", SongSeconds)).confirmedMinigameGrantedAmount
        );
        account.WaitDays(3);
        // Three days after the end the answer still describes the old festival, now inactive, and
        // not the one that follows it.
        GenericEventResponse late = await Settle(account, festival, "late", "completed", SongSeconds);
        Assert.Equal(
            (true, 400, false, festival.eventId),
            (late.ok, late.confirmedMinigameGrantedAmount, late.status.active, late.status.eventId)
        );
        Assert.EndsWith("FAILED_PRECONDITION", await OneAccount.Refusal(() => Begin(account, festival, "new", 1)));
        // The next one has a name of its own.
        Assert.NotEqual(festival.eventId, (await Festival(account)).eventId);
    }

    /// <summary>
    /// The first row asks for a valid song and fails because of who asks. The others come from a
    /// developer and fail because of what is asked: difficulties 0 and 6 lie just outside 1 to 5,
    /// and the song is unknown.
    /// </summary>
    [Theory]
    [InlineData("prison", 1, "FAILED_PRECONDITION", false)]
    [InlineData("prison", 0, "INVALID_ARGUMENT", true)]
    [InlineData("prison", 6, "INVALID_ARGUMENT", true)]
    [InlineData("anthem", 1, "INVALID_ARGUMENT", true)]
    public async Task Only_songs_that_are_open_begin(string song, int difficulty, string refusal, bool isDeveloper)
    {
        await using OneAccount account = isDeveloper ? await OneAccount.StartAsDeveloper() : await OneAccount.Start();
        GenericEventStatus festival = await Festival(account);
        Assert.EndsWith(refusal, await OneAccount.Refusal(() => Begin(account, festival, "a", difficulty, song)));
    }

    static Task<GenericEventStatus> Festival(OneAccount account) => account.WaitForEvent("moon_collect");

    static Task<GenericEventResponse> Begin(
        OneAccount account,
        GenericEventStatus festival,
        string run,
        int difficulty,
        string song = "prison"
    ) =>
        account.Ask<GenericEventResponse>(
            "gameGenericEventBeginRun",
            new GenericEventRequest
            {
                eventId = festival.eventId,
                modeId = "MoonFestival",
                runId = run,
                trackParticipation = true,
                moonFestival = new() { songId = song, difficulty = difficulty },
            }
        );

    /// <summary>
    /// The score is the same huge number in every call, while the payments range from 0 to 600, so
    /// the tests would notice if it began to count.
    /// </summary>
    static Task<GenericEventResponse> Settle(
        OneAccount account,
        GenericEventStatus festival,
        string run,
        string reason,
        double elapsed
    ) =>
        account.Ask<GenericEventResponse>(
            "gameGenericEventSettleRun",
            new GenericEventRequest
            {
                eventId = festival.eventId,
                runId = run,
                reason = reason,
                score = 999_999,
                moonFestivalResult = new() { elapsed = elapsed },
            }
        );

    sealed class ClockSetBack() : FakeTimeProvider(OneAccount.Begin)
    {
        public TimeSpan Back { get; set; }

        /// <summary>
        /// Only the time of day is set back. GetTimestamp reads the base clock directly and so
        /// keeps running forward, like a real timer on a machine whose clock is corrected.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() - Back;

        public override long GetTimestamp() => base.GetUtcNow().Ticks;
    }
}
