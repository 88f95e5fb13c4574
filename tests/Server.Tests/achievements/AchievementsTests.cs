/*
 * Checks how achievements are counted, claimed and paid, by asking the server as one new account
 * per test. Report sends totals, while Claim and ClaimAll can send totals along with the claim;
 * all of them give back the whole state, which TotalOf and Told reduce to what is compared.
 * Expected gems are read from the same content that the server gets, so the tests do not fix the
 * amounts themselves.
 */
using Xunit;

public sealed class AchievementsTests
{
    /// <summary>
    /// Kept as numbers because the entries of requests and answers hold the trigger type as an int.
    /// </summary>
    const int Rooms = (int)AchievementTriggerType.ClearRoom,
        Gold = (int)AchievementTriggerType.CollectGold,
        Stages = (int)AchievementTriggerType.ClearStage;

    /// <summary>What fifty cleared rooms pay, which are the first step of their achievement.</summary>
    static int FirstRoomsGems => GemsOf("clear_room", 1);

    [Fact]
    public async Task A_step_that_is_not_reached_or_does_not_exist_is_refused()
    {
        await using OneAccount account = await OneAccount.Start();
        // One room short of the fifty that the first step needs.
        Assert.Equal(49, TotalOf(await Report(account, Rooms, 49), Rooms));
        // A refused claim does not throw: it comes back as a state with ok = false and an error.
        AchievementStateResponse early = await Claim(account, "clear_room", 1);
        Assert.Equal((false, "achievement_tier_not_completed"), (early.ok, early.error));
        // Even a refusal tells how things stand.
        Assert.Equal(
            OneAccount.Content.Get<AchievementList>(AchievementList.ResourceName).achievements.Count,
            early.definitionEntries.Count
        );
        Assert.Equal("achievement_not_registered", (await Claim(account, "nothing", 1)).error);
        Assert.Equal("invalid_achievement_tier", (await Claim(account, "clear_room", 6)).error);
    }

    [Fact]
    public async Task A_step_is_paid_once_however_it_is_asked_for()
    {
        int gemsNow = OneAccount.FirstGems + FirstRoomsGems;
        await using OneAccount account = await OneAccount.Start();
        // The fifty rooms come with the claim itself, so they must be counted before the step is
        // judged.
        AchievementStateResponse paid = await Claim(account, "clear_room", 1, "one", (Rooms, 50));
        Assert.Equal($"StarGem +{FirstRoomsGems} = {gemsNow}", Told(paid));
        // The same key repeats the first answer, reward and balance included, and marks it as
        // idempotent. A new key is a new request and learns that the step is already claimed.
        AchievementStateResponse again = await Claim(account, "clear_room", 1, "one");
        Assert.True(again.idempotent);
        Assert.Equal($"StarGem +{FirstRoomsGems} = {gemsNow}", Told(again));
        Assert.Equal(FirstRoomsGems, again.achievementScore);
        Assert.Equal("ALREADY_CLAIMED", (await Claim(account, "clear_room", 1, "other")).error);
        // The balance shows that the repeated answer paid nothing more.
        Assert.Equal(gemsNow, await account.Balance("StarGem"));
    }

    [Fact]
    public async Task All_steps_that_are_reached_can_be_claimed_together()
    {
        // 200 rooms, 500 and 2500 gold, and one step for each of the two heroes whom everybody has.
        (string Achievement, int Step)[] steps =
        [
            ("clear_room", 2),
            ("collect_gold", 1),
            ("collect_gold", 2),
            ("hero_own_count", 1),
            ("hero_own_count", 2),
        ];
        int gems = steps.Sum(static step => GemsOf(step.Achievement, step.Step));
        await using OneAccount account = await OneAccount.Start();
        // Takes the first step for rooms beforehand, so that ClaimAll has to leave it out and pay
        // only the second.
        await Claim(account, "clear_room", 1, "one", (Rooms, 200));
        AchievementStateResponse all = await ClaimAll(account, (Gold, 2600));
        // Told gives one entry here, so the gems of all five steps must come as one sum.
        Assert.Equal($"StarGem +{gems} = {OneAccount.FirstGems + FirstRoomsGems + gems}", Told(all));
        Assert.Equal(FirstRoomsGems + gems, all.achievementScore);
        // One step claimed before and five now make six.
        Assert.Equal(1 + steps.Length, all.claimStates.Count);
        Assert.Equal("achievement_claim_all_no_claimable", (await ClaimAll(account)).error);
    }

    [Fact]
    public async Task What_is_counted_never_falls_and_what_cannot_be_is_cut()
    {
        await using OneAccount account = await OneAccount.Start();
        await Report(account, Rooms, 60);
        // A report is a total and not an addition: 3 after 60 leaves 60, not 63.
        Assert.Equal(60, TotalOf(await Report(account, Rooms, 3), Rooms));
        // The exact limit is left open; a million only has to end between the 60 already counted
        // and 1000.
        Assert.InRange(TotalOf(await Report(account, Rooms, 1_000_000), Rooms), 60, 1000);
    }

    [Fact]
    public async Task Cleared_stages_are_counted_by_the_server_alone()
    {
        await using OneAccount account = await OneAccount.Start();
        // Fifty stages that the player merely reports count for nothing; the stage won below
        // counts as one.
        Assert.Equal(0, TotalOf(await Report(account, Stages, 50), Stages));
        await account.Win(0);
        // Reporting 0 rooms changes no total and serves to read the state.
        Assert.Equal(1, TotalOf(await Report(account, Rooms, 0), Stages));
        // The space after the amount keeps a longer number from matching, and the balance behind
        // it is not compared.
        Assert.StartsWith($"StarGem +{GemsOf("clear_stage", 1)} ", Told(await Claim(account, "clear_stage", 1)));
    }

    static int GemsOf(string achievement, int step) =>
        OneAccount
            .Content.Get<AchievementList>(AchievementList.ResourceName)
            .achievements.Single(one => one.id == achievement)
            .GemsOf(step);

    /// <summary>
    /// Throws unless the state has exactly one entry for this trigger type.
    /// </summary>
    static int TotalOf(AchievementStateResponse state, int counts) =>
        state.progressEntries.Single(entry => entry.triggerType == counts).progress;

    static string Told(AchievementStateResponse state) =>
        string.Join(
            ", ",
            state.grantedRewards.Select(static reward => $"{reward.rewardKey} +{reward.amount} = {reward.finalCount}")
        );

    static Task<AchievementStateResponse> Report(OneAccount account, int counts, int progress) =>
        account.Ask<AchievementStateResponse>(
            "gameAchievementReportProgress",
            new AchievementReportRequest { progressEntries = [new() { triggerType = counts, progress = progress }] }
        );

    /// <summary>
    /// Without a key each call gets a fresh one and is a new request. A test that wants to repeat a
    /// request must pass the same key twice.
    /// </summary>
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

    /// <summary>
    /// The key is new each time, so a second call is judged anew and does not repeat the first
    /// answer.
    /// </summary>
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
