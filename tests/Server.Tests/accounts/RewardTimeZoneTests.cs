/*
 * Checks the time zone by which a player's day is reckoned for rewards. The first zone his device
 * offers is taken, and later he moves only by asking, with effect from the end of his day. The
 * tests start at a fixed noon in Paris's winter time, ask for moves to and from Lima, and shift
 * the clock, once even backwards. A wish that comes too early is answered with ok false, while an
 * unknown zone is refused with an error.
 */
using Xunit;

public sealed class RewardTimeZoneTests
{
    const string Get = "accountRewardTimeZoneGet",
        Paris = "Europe/Paris",
        Lima = "America/Lima";

    /// <summary>
    /// In UTC. Paris is still an hour ahead on this day, so it is 13:00 there and 11 hours remain
    /// until midnight.
    /// </summary>
    static readonly DateTimeOffset _noon = new(2027, 3, 10, 12, 0, 0, TimeSpan.Zero);

    [Fact]
    public async Task A_second_device_in_another_zone_is_no_move()
    {
        await using OneAccount account = await StartInParis();
        await account.Ask<BootstrapUserResponse>(
            "gameAuthBootstrapUser",
            new BootstrapUserRequest { rewardTimeZoneCandidate = Lima }
        );
        RewardTimeZoneStatusResponse told = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        // The zone of the second device is dropped: it is neither current nor pending, and the
        // player may still ask for a move.
        Assert.Equal((Paris, "", true), (told.current, told.pending, told.canRequestChange));
        Assert.Matches("^ontime_tz_[0-9a-f]{32}$", told.fcmTopic);
    }

    [Fact]
    public async Task A_player_moves_at_the_end_of_his_day()
    {
        await using OneAccount account = await StartInParis();
        string topic = (await account.Ask<RewardTimeZoneStatusResponse>(Get)).fcmTopic;
        await Assert.ThrowsAsync<InvalidOperationException>(() => AskToMove(account, "Moon/Crater"));
        RewardTimeZoneStatusResponse asked = await AskToMove(account, Lima);
        Assert.Equal((true, Paris, Lima, false), (asked.ok, asked.current, asked.pending, asked.canRequestChange));
        // Midnight in Paris, where the day has begun.
        Assert.Equal(_noon.AddHours(11), DateTimeOffset.FromUnixTimeMilliseconds(asked.effectiveAt));
        // Goes exactly to the promised moment, at which the new zone must already count.
        account.WaitMinutes(11 * 60);
        RewardTimeZoneStatusResponse moved = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        Assert.Equal((Lima, "", 0), (moved.current, moved.pending, moved.effectiveAt));
        // The topic changes with the move, so a device that kept the old one would listen to the
        // wrong zone.
        Assert.NotEqual(topic, moved.fcmTopic);
    }

    [Fact]
    public async Task Whoever_has_asked_to_move_stays_there_for_a_month()
    {
        await using OneAccount account = await StartInParis();
        await AskToMove(account, Lima);
        // It is too early for any other wish, even for the one to stay.
        Assert.Equal((false, Paris, Lima), Told(await AskToMove(account, Paris)));
        account.WaitDays(28.5);
        // The move to Lima has happened by now, but 28.5 days after the request it is still too
        // early for another.
        Assert.Equal((false, Lima, ""), Told(await AskToMove(account, Paris)));
        account.WaitDays(2);
        // 30.5 days after the first request a new one is accepted; Lima stays current until its
        // day ends.
        Assert.Equal((true, Lima, Paris), Told(await AskToMove(account, Paris)));
    }

    [Fact]
    public async Task A_move_that_was_asked_for_while_the_clock_was_ahead_still_lies_before_the_player()
    {
        await using OneAccount account = await StartInParis();
        await AskToMove(account, Lima);
        account.WaitDays(31);
        await AskToMove(account, Paris);
        // Back to day 11. The move to Paris was due 17 hours after the request of day 31, at
        // midnight in Lima, and would now lie more than 20 days ahead.
        account.WaitDays(-20);
        RewardTimeZoneStatusResponse before = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        Assert.Equal((Lima, Paris, true), (before.current, before.pending, before.canRequestChange));
        account.WaitDays(1);
        // One day was enough, so the move came at the end of a day by the corrected clock and not
        // at the moment first reckoned.
        Assert.Equal(Paris, (await account.Ask<RewardTimeZoneStatusResponse>(Get)).current);
    }

    /// <summary>
    /// Sets the clock before the first bootstrap, whose candidate becomes the zone of the account.
    /// </summary>
    static async Task<OneAccount> StartInParis()
    {
        OneAccount account = await OneAccount.Start();
        account.Clock.AdjustTime(_noon);
        await account.Ask<BootstrapUserResponse>(
            "gameAuthBootstrapUser",
            new BootstrapUserRequest { rewardTimeZoneCandidate = Paris }
        );
        return account;
    }

    static Task<RewardTimeZoneStatusResponse> AskToMove(OneAccount account, string zone) =>
        account.Ask<RewardTimeZoneStatusResponse>(
            "accountRewardTimeZoneRequestChange",
            new RewardTimeZoneRequestChangeRequest { candidateTimeZone = zone }
        );

    static (bool IsAccepted, string Current, string Pending) Told(RewardTimeZoneStatusResponse answer) =>
        (answer.ok, answer.current, answer.pending);
}
