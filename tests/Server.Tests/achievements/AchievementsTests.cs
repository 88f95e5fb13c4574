using Xunit;

public sealed class AchievementsTests
{
    const int Rooms = (int)AchievementTriggerType.ClearRoom,
        Gold = (int)AchievementTriggerType.CollectGold;

    [Fact]
    public async Task Each_step_is_paid_once_however_it_is_asked_for()
    {
        await using OneAccount account = await OneAccount.Start();
        AchievementStateResponse early = await Claim(account, "clear_room", 1);
        Assert.Equal((false, "achievement_tier_not_completed"), (early.ok, early.error));
        // A refusal tells all the same how things stand.
        Assert.Equal(
            OneAccount.Content.Get<AchievementList>(AchievementList.ResourceName).achievements.Count,
            early.definitionEntries.Count
        );
        Assert.Equal(49, TotalOf(await Report(account, Rooms, 49), Rooms));
        AchievementStateResponse paid = await Claim(account, "clear_room", 1, "one", (Rooms, 200));
        Assert.Equal("StarGem 20 320", Told(paid));
        AchievementStateResponse again = await Claim(account, "clear_room", 1, "one");
        Assert.Equal((true, "StarGem 20 320", 20), (again.idempotent, Told(again), again.achievementScore));
        Assert.Equal("ALREADY_CLAIMED", (await Claim(account, "clear_room", 1, "other")).error);
        Assert.Equal("achievement_not_registered", (await Claim(account, "nothing", 1)).error);
        Assert.Equal("invalid_achievement_tier", (await Claim(account, "clear_room", 6)).error);
        // Two hundred rooms are a second step, there are the first ones of gold, and two heroes come with the account.
        AchievementStateResponse all = await ClaimAll(account, (Gold, 2600));
        Assert.Equal(("StarGem 180 500", 200, 6), (Told(all), all.achievementScore, all.claimStates.Count));
        Assert.Equal("achievement_claim_all_no_claimable", (await ClaimAll(account)).error);
    }

    [Fact]
    public async Task What_is_counted_never_falls_and_what_cannot_be_is_cut()
    {
        await using OneAccount account = await OneAccount.Start();
        await Report(account, Rooms, 60);
        Assert.Equal(60, TotalOf(await Report(account, Rooms, 3), Rooms));
        Assert.InRange(TotalOf(await Report(account, Rooms, 1_000_000), Rooms), 60, 1000);
        // Stages are none of a device's business.
        Assert.Equal(
            0,
            TotalOf(
                await Report(account, (int)AchievementTriggerType.ClearStage, 50),
                (int)AchievementTriggerType.ClearStage
            )
        );
        await account.Enter(0, "run");
        account.WaitMinutes(60);
        await account.Clear("run", 0);
        Assert.Equal(1, TotalOf(await Report(account, Rooms, 0), (int)AchievementTriggerType.ClearStage));
        Assert.StartsWith("StarGem 20 ", Told(await Claim(account, "clear_stage", 1)));
    }

    static int TotalOf(AchievementStateResponse state, int counts) =>
        state.progressEntries.Single(entry => entry.triggerType == counts).progress;

    static string Told(AchievementStateResponse state) =>
        string.Join(
            ", ",
            state.grantedRewards.Select(static reward => $"{reward.rewardKey} {reward.amount} {reward.finalCount}")
        );

    static Task<AchievementStateResponse> Report(OneAccount account, int counts, int progress) =>
        account.Ask<AchievementStateResponse>(
            "gameAchievementReportProgress",
            new AchievementReportRequest { progressEntries = [new() { triggerType = counts, progress = progress }] }
        );

    static Task<AchievementStateResponse> Claim(
        OneAccount account,
        string achievement,
        int step,
        string? key = null,
        params (int Counts, int Progress)[] counted
    ) =>
        account.Ask<AchievementStateResponse>(
            "gameAchievementClaimTier",
            new AchievementClaimTierRequest
            {
                achievementId = achievement,
                tierOrder = step,
                idempotencyKey = key ?? Guid.NewGuid().ToString("N"),
                progressEntries = Entries(counted),
            }
        );

    static Task<AchievementStateResponse> ClaimAll(OneAccount account, params (int Counts, int Progress)[] counted) =>
        account.Ask<AchievementStateResponse>(
            "gameAchievementClaimAll",
            new AchievementClaimAllRequest
            {
                idempotencyKey = Guid.NewGuid().ToString("N"),
                progressEntries = Entries(counted),
            }
        );

    static List<AchievementProgressEntryFb> Entries((int Counts, int Progress)[] counted) =>
        [
            .. counted.Select(static one => new AchievementProgressEntryFb
            {
                triggerType = one.Counts,
                progress = one.Progress,
            }),
        ];
}
