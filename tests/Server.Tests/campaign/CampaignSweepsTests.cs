/*
 * Tests ways to draw pay from campaign stages without playing them again: sweeps for a ticket,
 * missing stars for a strong hero, and gems for collected stars. The tests call `WinFirst` before
 * these succeed, because stages not yet cleared are refused or skipped. Indexes given to `Route`
 * count from zero, so after `WinFirst(6)` the last cleared stage is 5. A key used again brings the
 * earlier result back, so a new try needs a new key.
 */
using Server;
using Xunit;

public sealed class CampaignSweepsTests
{
    const string Ticket = "acceleration_ticket";
    const int FullClear = 500; // Ten floors of the first stage.

    [Fact]
    public async Task A_cleared_stage_pays_for_a_ticket_and_satiety()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_NOT_CLEARED", (await Sweep(account, "a")).error);
        await account.WinFirst(1);
        Assert.Equal("ERR_NOT_ENOUGH_TICKETS", (await Sweep(account, "b")).error);
        await account.Find(Ticket, 3);
        // `orders: 99` claims 990 floors, yet the pay stays at 500 seeds for ten floors, so the
        // number told in the request doesn't raise it. One of the three tickets is used up.
        CampaignSweepResponse swept = await Sweep(account, "c", orders: 99);
        Assert.Equal(
            (true, 2, 10, FullClear),
            (
                swept.ok,
                swept.accelerationTicketBalanceAfter,
                swept.satietyCost,
                Assert.Single(swept.grantedRewards).count
            )
        );
        // The key "c" is the same although `orders` differs. The answer is marked as idempotent,
        // and neither a second ticket nor more seeds change hands.
        CampaignSweepResponse again = await Sweep(account, "c");
        Assert.Equal(
            (true, true, 2, swept.starSeedBalanceAfter),
            (again.ok, again.idempotent, again.accelerationTicketBalanceAfter, again.starSeedBalanceAfter)
        );
        // Only the first stage has been won, which is not enough to open the double stake.
        Assert.Equal("ERR_NORMAL_STAGE_LOCKED", (await Sweep(account, "d", multiplier: 2)).error);
    }

    [Fact]
    public async Task A_higher_stake_is_opened_as_at_the_gate_and_old_stages_pay_half()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.WinFirst(6);
        await account.Find(Ticket, 9);
        account.WaitMinutes(600);
        // With six stages won the first one is old: 2 × 500 / 2 = 500 seeds, while the stamina is
        // not halved and stays at 20. Stage index 5 is the newest, so it pays 2 × 6 × 500 = 6000
        // at scale 1.
        Assert.Equal((2 * 10, 0.5f, 2 * FullClear / 2), Paid(await Sweep(account, "a", multiplier: 2)));
        // A floor of the sixth stage is worth six times as much as one of the first.
        Assert.Equal((2 * 10, 1f, 2 * 6 * FullClear), Paid(await Sweep(account, "b", stage: 5, multiplier: 2)));
        account.WaitDays(40); // What the fifth stage has brought is over.
        Assert.Equal("ERR_MEMBERSHIP_REQUIRED", (await Sweep(account, "c", multiplier: 4)).error);

        static (int Stamina, float Scale, int Seeds) Paid(CampaignSweepResponse swept) =>
            (swept.satietyCost, swept.rewardScale, Assert.Single(swept.grantedRewards).count);
    }

    /// <summary>A run that is still played somewhere stays as it is.</summary>
    [Theory]
    [InlineData(true, "ERR_RUN_ALREADY_DEFEATED")]
    [InlineData(false, "")]
    public async Task A_run_that_nobody_plays_ends_without_pay(bool isOrphaned, string expected)
    {
        await using OneAccount account = await OneAccount.Start();
        // The first stage must be won so that it can be swept. The run "left" is on the second
        // stage and still open when the sweep comes.
        await account.WinFirst(1);
        await account.Find(Ticket, 1);
        await account.Enter(1, "left");
        // The sweep succeeds in both cases. With the flag it also ends "left", so the clear an
        // hour later is refused; without it that clear goes through with an empty error.
        Assert.True((await Sweep(account, "a", isOrphaned: isOrphaned)).ok);
        account.WaitMinutes(60);
        Assert.Equal(expected, (await account.Clear("left", 1)).error);
    }

    [Fact]
    public async Task A_strong_hero_wins_the_stars_that_are_missing_by_the_servers_own_measure()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.WinFirst(2);
        // Four times what its foes' strength recommends.
        Stage first = OneAccount.Content.Get<StageBlock>("main-1-normal-1").stages[0];
        // Rounding comes before the factor 4: if the product were 10.4, `enough` would be 4 × 10 =
        // 40 and not 42. The order matters, because the next lines test the exact border.
        int enough =
            4
            * (int)
                MathF.Round(
                    OneAccount.Content.Get<CampaignRules>(CampaignRules.ResourceName).recommendedCombatPowerCoefficient
                        * Math.Max(first.enemyHpMultiplier, first.enemyAtkMultiplier)
                );
        // One point too few is skipped. The request itself claims a recommended power of 1 and a
        // ratio of 0.1, which this power would meet, so the skip shows that these claims don't
        // decide.
        Assert.Equal((0, 1), Counts(await Ask(enough - 1)));
        Assert.Equal((1, 0), Counts(await Ask(enough)));
        CampaignAutoClearStarsResponse again = await Ask(enough);
        // The stage already has its three stars, so it counts as unchanged, not as upgraded. The
        // mask 7 is 1 + 2 + 4, one bit for each of three objectives.
        Assert.Equal(
            (0, 1, 3, 7),
            (
                again.upgradedCount,
                again.unchangedCount,
                again.campaignProgress.stageStates[0].maxStars,
                again.campaignProgress.stageStates[0].completedObjectiveMask
            )
        );
        // `WinFirst(2)` covers indexes 0 and 1. Index 2 was not cleared, so it is skipped however
        // great the power is.
        Assert.Equal((0, 1), Counts(await Ask(1_000_000, stage: 2)));

        static (int Won, int Skipped) Counts(CampaignAutoClearStarsResponse answer) =>
            (answer.upgradedCount, answer.skippedCount);

        // A new key for each call makes the server judge the stage again. With a fixed key, the
        // third call could get the second one's answer back and would say nothing about stars
        // already won.
        Task<CampaignAutoClearStarsResponse> Ask(int power, int stage = 0) =>
            account.Ask<CampaignAutoClearStarsResponse>(
                "gameCampaignAutoClearStars",
                new CampaignAutoClearStarsRequest
                {
                    idempotencyKey = $"{Guid.NewGuid():N}",
                    playerCombatPower = power,
                    candidates =
                    [
                        new()
                        {
                            route = Route(stage),
                            recommendedCombatPower = 1,
                            requiredCombatPowerRatio = 0.1f,
                        },
                    ],
                }
            );
    }

    [Fact]
    public async Task Each_ten_stars_are_worth_gems_once()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.WinFirst(4);
        Assert.Equal("ERR_NOT_ENOUGH_STARS", (await Claim("a", "star_010")).error);
        await account.Ask<CampaignAutoClearStarsResponse>(
            "gameCampaignAutoClearStars",
            new CampaignAutoClearStarsRequest
            {
                idempotencyKey = "all",
                playerCombatPower = 1_000_000,
                candidates =
                [
                    .. Enumerable.Range(0, 4).Select(stage => new CampaignAutoClearCandidate { route = Route(stage) }),
                ],
            }
        );
        // Four stages with three stars each make 12, which passes the ten that were missing at the
        // first claim.
        CampaignClaimStarRewardsResponse paid = await Claim("b", "star_010");
        Assert.Equal((true, 300, 12), (paid.ok, paid.rewardAmount, paid.totalNormalStars));
        // The key is new, so this is no repeated request: the gift is remembered by its id. It
        // pays 0 and leaves the balance alone, but still counts as a success.
        CampaignClaimStarRewardsResponse again = await Claim("c", "star_010");
        Assert.Equal((true, 0, paid.newStarGemBalance), (again.ok, again.rewardAmount, again.newStarGemBalance));
        Assert.Equal(["star_010"], again.campaignProgress.claimedStarRewardIds);
        // Twelve stars don't reach the second gift, and the first one, already claimed, doesn't
        // save the request.
        Assert.False((await Claim("d", "star_010", "star_020")).ok);

        Task<CampaignClaimStarRewardsResponse> Claim(string key, params string[] gifts) =>
            account.Ask<CampaignClaimStarRewardsResponse>(
                "campaignClaimStarRewards",
                new CampaignClaimStarRewardsRequest { idempotencyKey = key, rewardIds = [.. gifts] }
            );
    }

    static CampaignStageRoute Route(int stage) => new() { chapterId = "main_001", stageIndex = stage };

    /// <summary>
    /// `orders` feeds both the stage order and the number of floors, at ten floors for each order,
    /// so a caller can overstate the two together. The default stage is the first one.
    /// </summary>
    static Task<CampaignSweepResponse> Sweep(
        OneAccount account,
        string key,
        int stage = 0,
        int multiplier = 1,
        int orders = 1,
        bool isOrphaned = false
    ) =>
        account.Ask<CampaignSweepResponse>(
            "campaignSweep",
            new CampaignSweepRequest
            {
                idempotencyKey = key,
                route = Route(stage),
                rewardMultiplier = multiplier,
                rewardStageOrder = orders,
                stageTotalFloors = orders * 10,
                clearOrphanedActiveRun = isOrphaned,
            }
        );
}
