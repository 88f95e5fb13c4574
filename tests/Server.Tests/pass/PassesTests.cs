/*
 * Checks how passes gain levels, sell points and pay the rewards of their free and premium tracks.
 * Tests of the season shorten it with WithSeason before the server starts, buy points with Buy and
 * collect with ClaimAll or with single claims. The Told and Levels helpers turn answers into
 * tuples or text, so that one comparison covers balance, points, level and the order of payment.
 * Each purchase or claim carries an idempotency key: the same key repeats a request, and a new one
 * makes a new request.
 */
using Server;
using Xunit;

public sealed class PassesTests
{
    /// <summary>
    /// Points can be bought for the season only; the pass for stages advances by clearing them and
    /// refuses a purchase.
    /// </summary>
    const string Season = "pass_season_01",
        Stages = "stage_clear_main_001",
        Astra = "astra_pass_1";

    [Fact]
    public async Task Each_level_is_paid_once()
    {
        await using OneAccount account = await OneAccount.Start(content: WithSeason(levels: 10, needed: 10));
        Assert.False((await ClaimAll(account, Season, "early")).ok);
        // A point costs one gem, and 10 points make one level here.
        Assert.Equal((true, OneAccount.FirstGems - 10, 10, 1), Told(await Buy(account, 10, "one")));
        PassClaimAllResponse first = await ClaimAll(account, Season, "first");
        Assert.Equal("free 1", Levels(first));
        Assert.Equal($"StarGem +15 = {OneAccount.FirstGems - 10 + 15}", Told(first.rewards));
        Assert.True((await ClaimAll(account, Season, "first")).idempotent);
        // A new key is a new request, and it is refused because nothing is left to take.
        Assert.False((await ClaimAll(account, Season, "again")).ok);
    }

    /// <summary>
    /// At level 1 the premium track is still shut; 40 more points lead to 50 / 10 = level 5, and it
    /// is open. Its levels are then paid from the first one on, while the free track continues
    /// after the level already taken.
    /// </summary>
    [Fact]
    public async Task The_right_side_opens_by_itself_once_two_of_ten_levels_are_reached()
    {
        await using OneAccount account = await OneAccount.Start(content: WithSeason(levels: 10, needed: 10));
        await Buy(account, 10, "one");
        await ClaimAll(account, Season, "first");
        Assert.False((await Progress(account, Season)).progress.hasPremium);
        await Buy(account, 40, "four");
        PassItemFb now = await Progress(account, Season);
        Assert.Equal((10, 5, true), (now.season.maxLevel, now.progress.currentLevel, now.progress.hasPremium));
        // The key of this claim says that the player saw four levels, so the fifth is left for him to take.
        Assert.Equal(
            "free 2, free 3, free 4, premium 1, premium 2, premium 3, premium 4",
            Levels(await ClaimAll(account, Season, $"claim:passAll:{Season}:4:-17"))
        );
        PassClaimAllResponse fifth = await ClaimAll(account, Season, "fifth");
        Assert.Equal("free 5, premium 5", Levels(fifth));
        // The first number is what this claim adds and the second what the purse holds afterwards.
        Assert.Equal("CrystalStone +3 = 13, equipment_ticket_rare +1 = 1", Told(fifth.rewards));
    }

    [Fact]
    public async Task Points_are_sold_up_to_the_last_level_and_a_repeated_purchase_tells_the_purse_of_now()
    {
        await using OneAccount account = await OneAccount.Start(content: WithSeason(levels: 2, needed: 100));
        // The season holds 2 * 100 = 200 points, so 201 is one too many. Zero, a negative amount,
        // a pass that sells none and an unknown pass must leave gems and points untouched as well.
        foreach (
            (int points, string pass) in ((int, string)[])
                [(0, Season), (-5, Season), (201, Season), (10, Stages), (10, "nothing")]
        )
            Assert.Equal(
                (false, OneAccount.FirstGems, 0, 0),
                Told(await Buy(account, points, $"{points} {pass}", pass))
            );
        Assert.Equal((true, OneAccount.FirstGems - 150, 150, 1), Told(await Buy(account, 150, "a")));
        await Buy(account, 50, "b");
        PassAddExpResponse repeated = await Buy(account, 150, "a");
        // The repeat of "a" charges nothing and reports the state after "b": 200 gems spent and
        // level 2, not the 150 and level 1 of its first answer.
        Assert.Equal((true, OneAccount.FirstGems - 200, 200, 2), Told(repeated));
        Assert.True(repeated.idempotent);
        // The season is full, so not even a single point is sold.
        Assert.False((await Buy(account, 1, "c")).ok);
    }

    [Fact]
    public async Task A_new_season_begins_anew_and_what_waited_for_a_line_is_still_paid()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        await Buy(account, 200, "a");
        StorePayResponse paid = await account.Pay("battlepass_premium");
        // Payment alone is not enough: the purchase has to be verified with its token before the
        // season ends, and the premium track is never claimed until then.
        await account.Ask<IapVerifyPurchaseResponse>(
            "gameIapVerifyPurchase",
            new IapVerifyPurchaseRequest { purchaseToken = paid.order.transactionId }
        );
        account.WaitDays(28);
        PassListResponse list = await account.Ask<PassListResponse>("gamePassGetList", new PassListRequest());
        PassItemFb next = list.seasons[0];
        Assert.Equal(
            ("pass_season_02", 0, false, "battlepass_premium"),
            (next.passId, next.progress.currentExp, next.progress.hasPremium, next.season.iapProductId)
        );
        // The old season is over but can still be claimed, and both tracks pay their first level.
        // The new one starts with no points and without the premium that was bought.
        PassClaimAllResponse late = await ClaimAll(account, Season, $"claim:passAll:{Season}:1:5");
        Assert.Equal("free 1, premium 1", Levels(late));
        // Nobody buys points for a season that is over, nor sees one to come.
        Assert.False((await Buy(account, 10, "b")).ok);
        // A season still to come is unknown, and so are numbers too large for an int: 4000000000
        // exceeds its range, and the last one is the greatest long. They must end as NOT_FOUND,
        // not as an overflow.
        foreach (
            string unknown in (string[])["pass_season_03", "pass_season_4000000000", "pass_season_9223372036854775807"]
        )
            Assert.Contains("NOT_FOUND", await OneAccount.Refusal(() => Progress(account, unknown)));
    }

    /// <summary>Each pass counts something else, and would stand at 0 for ever if nobody told it.</summary>
    [Fact]
    public async Task Passes_count_stages_draws_floors_of_the_mine_and_levels_of_Astra()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Stages are counted from 0, so 9 as the highest means ten cleared stages and level 10 of
        // their pass.
        await account.SetHighestCleared(9);
        await account.Ask<HiddenMineStateResponse>(
            "stoneHiddenMineAdvanceFloor",
            new HiddenMineAdvanceFloorRequest { amount = 45 }
        );
        await account.Earn("CrystalStone", 100_000, "tryout");
        GachaRollResponse drawn = await account.Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest { count = 10, category = "All" }
        );
        Assert.Equal(
            ("equipment_pass_01", 10),
            drawn.equipmentDrawPassProgress.Select(static pass => (pass.passId, pass.drawCount)).Single()
        );
        await RaiseAstra(account, 20);
        PassListResponse list = await account.Ask<PassListResponse>("gamePassGetList", new PassListRequest());
        // The pass stands on both sides of the comparison so that a failure names it. The season
        // stays at 0 because nothing done here gives it points.
        foreach (
            (string pass, int level) in new[]
            {
                (Season, 0),
                (Stages, 10),
                ("equipment_pass_01", 1),
                (Astra, 20),
                ("mine_pass_01", 2),
                ("chapter_main_002", 0),
            }
        )
            Assert.Equal((pass, level), (pass, list.seasons.Single(one => one.passId == pass).progress.currentLevel));
    }

    [Fact]
    public async Task Astras_second_pass_comes_when_all_of_the_first_one_was_taken()
    {
        Content content = SteadyContent.Read();
        // With a single level, one claim is enough to empty the first pass. The second must be
        // absent before that claim and listed after it.
        content.Get<PassRules>(Astra).levels = 1;
        await using OneAccount account = await OneAccount.Start(content: content);
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        await RaiseAstra(account, 20);
        Assert.DoesNotContain(await Passes(), static pass => pass.passId == "astra_pass_2");
        // Its only level is called after the twenty levels of Astra that it takes.
        Assert.Equal("free 20, premium 20", Levels(await ClaimAll(account, Astra, "all")));
        Assert.Contains(await Passes(), static pass => pass.passId == "astra_pass_2");

        async Task<List<PassItemFb>> Passes() =>
            (await account.Ask<PassListResponse>("gamePassGetList", new PassListRequest())).seasons;
    }

    /// <summary>
    /// 200 points reach level 2, which is the whole pass in one case and a fifth of it in the
    /// other; the answers must be the same. Level 2 is refused until level 1 was taken, and level 3
    /// is out of reach either way. The rows build on each other, so their order matters.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(10)]
    public async Task Single_levels_are_paid_in_their_order_so_that_none_is_ever_left_behind(int levels)
    {
        await using OneAccount account = await OneAccount.Start(content: WithSeason(levels, needed: 100));
        await Buy(account, 200, "a");
        foreach (
            (int level, string track, string told) in ((int, string, string)[])
                [
                    (2, "free", "ERR_LEVEL_NOT_REACHED"),
                    (1, "premium", "ERR_INVALID_TRACK"),
                    (1, "free", ""),
                    (1, "free", "ERR_ALREADY_CLAIMED"),
                    (2, "free", ""),
                    (3, "free", "ERR_LEVEL_NOT_REACHED"),
                ]
        )
            Assert.Equal(
                told,
                (
                    await account.Ask<PassClaimResponse>(
                        "gamePassClaimReward",
                        new PassClaimRequest
                        {
                            passId = Season,
                            level = level,
                            track = track,
                            idempotencyKey = $"{Guid.NewGuid()}",
                        }
                    )
                ).error
            );
    }

    /// <summary>By turns her attack and her health, since neither gets far ahead of the other.</summary>
    static async Task RaiseAstra(OneAccount account, int levels)
    {
        // The seeds pay for the upgrades. Even steps raise attack and odd ones health, so 20
        // levels are ten of each.
        await account.Earn("StarSeed", 100_000, "tryout");
        for (int level = 0; level < levels; level++)
            await account.Ask<AstraUpgradeStatResponse>(
                "gameAstraUpgradeStat",
                new AstraUpgradeStatRequest { statType = level % 2 == 0 ? "attack" : "hp" }
            );
    }

    /// <param name="needed">Points for each level.</param>
    static Content WithSeason(int levels, int needed)
    {
        // Has to be called before the server starts, as its result is handed to OneAccount.Start.
        // Together the two numbers limit what can be bought: 10 levels of 10 points hold 100.
        Content content = SteadyContent.Read();
        PassRules rules = content.Get<PassRules>(Season);
        rules.levels = levels;
        rules.needed = needed;
        return content;
    }

    static Task<PassAddExpResponse> Buy(OneAccount account, int points, string key, string pass = Season) =>
        account.Ask<PassAddExpResponse>(
            "passAddExp",
            new PassAddExpRequest
            {
                passId = pass,
                points = points,
                idempotencyKey = key,
            }
        );

    /// <summary>
    /// The key can be more than a name: in the form claim:passAll:season:level:number, its level
    /// limits how far the claim pays.
    /// </summary>
    static Task<PassClaimAllResponse> ClaimAll(OneAccount account, string pass, string key) =>
        account.Ask<PassClaimAllResponse>(
            "gamePassClaimAll",
            new PassClaimAllRequest { passId = pass, idempotencyKey = key }
        );

    static async Task<PassItemFb> Progress(OneAccount account, string pass) =>
        (await account.Ask<PassDetailResponse>("gamePassGetDetail", new PassDetailRequest { passId = pass })).season;

    static (bool IsSold, int Gems, int Points, int Level) Told(PassAddExpResponse answer) =>
        (answer.ok, answer.newStarGem, answer.newExp, answer.newLevel);

    static string Told(List<PassGrantedRewardDto> rewards) =>
        string.Join(", ", rewards.Select(static reward => $"{reward.itemId} +{reward.count} = {reward.finalCount}"));

    /// <summary>
    /// Keeps the order of the answer, so the tests also fix that free levels come before premium
    /// ones and that each track rises.
    /// </summary>
    static string Levels(PassClaimAllResponse answer) =>
        string.Join(", ", answer.claimedLevels.Select(static level => $"{level.track} {level.level}"));
}
