using Xunit;

public sealed class RewardTimeZoneTests
{
    const string Get = "accountRewardTimeZoneGet",
        Change = "accountRewardTimeZoneRequestChange",
        Paris = "Europe/Paris",
        Lima = "America/Lima";

    [Fact]
    public async Task A_player_moves_at_the_end_of_his_day_and_then_not_for_a_month()
    {
        await using OneAccount account = await OneAccount.Start();
        account.Clock.AdjustTime(new(2027, 3, 10, 12, 0, 0, TimeSpan.Zero));
        await account.Ask<BootstrapUserResponse>(
            "gameAuthBootstrapUser",
            new BootstrapUserRequest { rewardTimeZoneCandidate = Paris }
        );
        // A second device in another zone is no move.
        await account.Ask<BootstrapUserResponse>(
            "gameAuthBootstrapUser",
            new BootstrapUserRequest { rewardTimeZoneCandidate = Lima }
        );
        RewardTimeZoneStatusResponse first = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        Assert.Equal((Paris, "", true), (first.current, first.pending, first.canRequestChange));
        Assert.Matches("^ontime_tz_[0-9a-f]{32}$", first.fcmTopic);

        await Assert.ThrowsAsync<InvalidOperationException>(() => Ask("Moon/Crater"));
        RewardTimeZoneStatusResponse asked = await Ask(Lima);
        Assert.Equal((true, Paris, Lima, false), (asked.ok, asked.current, asked.pending, asked.canRequestChange));
        // Midnight in Paris, where the day has begun.
        Assert.Equal(
            new DateTimeOffset(2027, 3, 10, 23, 0, 0, TimeSpan.Zero),
            DateTimeOffset.FromUnixTimeMilliseconds(asked.effectiveAt)
        );
        // He has just asked, so it is too early for another wish, also for the one to stay.
        Assert.Equal((false, Paris, Lima), Told(await Ask(Paris)));
        account.WaitMinutes(11 * 60);
        RewardTimeZoneStatusResponse moved = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        Assert.Equal((Lima, "", 0), (moved.current, moved.pending, moved.effectiveAt));
        Assert.NotEqual(first.fcmTopic, moved.fcmTopic);

        account.WaitDays(28);
        Assert.Equal((false, Lima, ""), Told(await Ask(Paris)));
        account.WaitDays(2);
        Assert.Equal((true, Lima, Paris), Told(await Ask(Paris)));
        // The clock was ahead, and is right again: the move back to Paris still lies before him.
        account.WaitDays(-20);
        RewardTimeZoneStatusResponse before = await account.Ask<RewardTimeZoneStatusResponse>(Get);
        Assert.Equal((Lima, Paris, true), (before.current, before.pending, before.canRequestChange));
        account.WaitDays(1);
        Assert.Equal(Paris, (await account.Ask<RewardTimeZoneStatusResponse>(Get)).current);

        static (bool, string, string) Told(RewardTimeZoneStatusResponse answer) =>
            (answer.ok, answer.current, answer.pending);

        Task<RewardTimeZoneStatusResponse> Ask(string zone) =>
            account.Ask<RewardTimeZoneStatusResponse>(
                Change,
                new RewardTimeZoneRequestChangeRequest { candidateTimeZone = zone }
            );
    }
}
