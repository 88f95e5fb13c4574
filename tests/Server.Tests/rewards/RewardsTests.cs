using Xunit;

public sealed class RewardsTests
{
    const string Season = "daily_2026_normal";

    [Fact]
    public async Task A_mail_pays_once_and_says_what_there_is_then()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.True(
            (
                await account.Ask<StartupBadgeSummaryResponse>(
                    "startupGetBadgeSummary",
                    new StartupBadgeSummaryRequest()
                )
            ).mailHasClaimable
        );
        MailboxBackendEntry mail = Assert.Single(await account.Letters());
        Assert.Equal(
            ("unclaimed", "StarGem", 100, "letter.welcome"),
            (mail.status, mail.rewards[0].id, mail.rewards[0].count, mail.subject)
        );
        MailClaimResponse first = await Claim("a"),
            again = await Claim("a"),
            other = await Claim("b");
        Assert.Equal(
            "StarGem+100=400 wallet, timed_chocolate+3=3 inventory",
            string.Join(
                ", ",
                first.rewards.Select(reward => $"{reward.itemId}+{reward.count}={reward.finalCount} {reward.channel}")
            )
        );
        Assert.Equal((true, true, 2), (again.ok, again.idempotent, again.rewards.Count));
        Assert.Equal((true, true, 0), (other.ok, other.idempotent, other.rewards.Count));
        Assert.Equal(400, await account.Balance("StarGem"));
        Assert.False(
            (
                await account.Ask<StartupBadgeSummaryResponse>(
                    "startupGetBadgeSummary",
                    new StartupBadgeSummaryRequest()
                )
            ).mailHasClaimable
        );

        Assert.Equal((1, 0), (await Delete(), await Delete()));
        Assert.Empty(await account.Letters());
        Assert.Equal("ERR_MAIL_NOT_FOUND", (await Claim("c")).error);

        Task<MailClaimResponse> Claim(string key) => account.ClaimLetter(mail.mailId, key);
        async Task<int> Delete() =>
            (
                await account.Ask<MailDeleteResponse>(
                    "mailDeleteMails",
                    new MailDeleteRequest { mailIds = [mail.mailId] }
                )
            ).deletedCount;
    }

    [Fact]
    public async Task A_mail_that_has_expired_is_gone_with_its_gifts()
    {
        Content content = SteadyContent.Read();
        content.All<MailOffer>().Single(static mail => mail.isForAll).days = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        MailboxBackendEntry mail = Assert.Single(await account.Letters());
        Assert.Equal(2 * GameDays.DayMs, mail.expiresAt - mail.receivedAt);
        account.WaitDays(2);
        Assert.Equal(
            (0, "ERR_MAIL_NOT_FOUND"),
            ((await account.Letters()).Count, (await account.ClaimLetter(mail.mailId)).error)
        );
        Assert.Empty(
            (
                await account.Ask<MailClaimAllResponse>(
                    "gameMailClaimAll",
                    new MailClaimAllRequest { mailIds = [mail.mailId] }
                )
            ).rewards
        );
    }

    [Fact]
    public async Task A_gift_a_day_and_none_is_lost()
    {
        await using OneAccount account = await OneAccount.Start();
        // Tomorrow's gift, today's, today's again, and tomorrow's again.
        Assert.Equal(
            "not today|StarGem 20|daily_gift_already_claimed|daily_gift_already_claimed",
            $"{await Claim(1)}|{await Claim(0)}|{await Claim(0)}|{await Claim(1)}"
        );
        DailyClaimResponse same = await Ask(0, "0 0");
        Assert.Equal((true, false), (same.idempotent, same.statusAfterClaim.canClaimToday));
        account.WaitDays(5);
        Assert.True((await Ask(0, "0 0")).statusAfterClaim.canClaimToday);
        Assert.Equal("daily_gift_already_claimed|StarSeed 500", $"{await Claim(0)}|{await Claim(1)}");
        List<string> gifts = [];
        for (int day = 2; day < 14; day++)
        {
            account.WaitDays(1);
            gifts.Add(await Claim(day));
        }
        Assert.Equal(
            "GoldenKey 1|StarGem 30|Chocolate 1|Grindstone 50|CrystalStone 10|StarGem 20|StarSeed 500|GoldenKey "
                + "1|StarGem 30|Chocolate 1|Grindstone 50|CrystalStone 10",
            string.Join('|', gifts),
            ignoreCase: true
        );
        DailyStatusResponse full = await Status();
        Assert.Equal(
            (14, 14, 14, false, full.lastClaimDate),
            (full.currentDay, full.claimedIndices.Count, full.seasonRewards.Count, full.canClaimToday, full.endDate)
        );
        account.WaitDays(1);
        Assert.Equal("StarGem 20", await Claim(0));

        async Task<string> Claim(int day) =>
            await Ask(day, $"{day} {account.Clock.GetUtcNow().DayOfYear - 1}") is { ok: true, idempotent: false } answer
                ? $"{answer.rewards[0].itemId} {answer.rewards[0].count}"
                : (await Ask(day, "")).error;
        Task<DailyClaimResponse> Ask(int day, string key) =>
            account.Ask<DailyClaimResponse>(
                "dailyClaimReward",
                new DailyClaimRequest
                {
                    seasonId = Season,
                    day = day,
                    idempotencyKey = key,
                }
            );
        Task<DailyStatusResponse> Status() =>
            account.Ask<DailyStatusResponse>("dailyGetStatus", new DailyStatusRequest { seasonId = Season });
    }

    /// <param name="everyDays">How often somebody new comes.</param>
    /// <param name="gifts">That he gets within forty days.</param>
    [Theory]
    [InlineData(1, 7)]
    [InlineData(7, 5)]
    public async Task Newcomers_get_seven_gifts_more_within_thirty_days(int everyDays, int gifts)
    {
        const string Welcome = "daily_dudi_welcome";
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        DailyOverviewResponse seasons = await account.Ask<DailyOverviewResponse>("dailyGetOverview");
        Assert.Equal([Season, Welcome], seasons.seasons.Select(static season => season.seasonId));
        string end = seasons.seasons[1].endDate;
        Assert.InRange(
            DateOnly.ParseExact(end, "yyyy-MM-dd").DayNumber
                - DateOnly.FromDateTime(account.Clock.GetUtcNow().UtcDateTime).DayNumber,
            29,
            31
        );
        int taken = 0;
        for (int day = 0; day < 40; day += everyDays, account.WaitDays(everyDays))
        {
            DailyStatusResponse now = await account.Ask<DailyStatusResponse>(
                "dailyGetStatus",
                new DailyStatusRequest { seasonId = Welcome }
            );
            if (now is not { ok: true, canClaimToday: true })
                continue;
            // All gifts wait until the same day, however many he has taken.
            Assert.Equal(end, now.endDate);
            DailyClaimResponse gift = await account.Ask<DailyClaimResponse>(
                "dailyClaimReward",
                new DailyClaimRequest
                {
                    seasonId = Welcome,
                    day = now.currentDay,
                    idempotencyKey = $"{day}",
                }
            );
            if (gift.ok)
                taken++;
        }
        Assert.Equal(gifts, taken);
        Assert.Single((await account.Ask<DailyOverviewResponse>("dailyGetOverview")).seasons);
    }

    [Fact]
    public async Task An_exchange_costs_what_it_says_and_ends_for_the_day()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_INSUFFICIENT_CURRENCY", (await account.Exchange("universal_crystal_stone", 1)).error);
        await account.Enter(0);
        account.WaitMinutes(1);
        await account.Collect("universalFragment", 200);
        ShopExecuteExchangeResponseFb three = await account.Exchange("universal_crystal_stone", 3, "a");
        Assert.Equal(
            (true, 3, 5, 2),
            (three.ok, three.purchasedCount, three.maxPurchasePerUser, three.remainingPurchaseCount)
        );
        Assert.Equal(
            ("ERR_PURCHASE_LIMIT", "ERR_PURCHASE_LIMIT", "ERR_EXCHANGE_UNKNOWN"),
            (
                (await account.Exchange("universal_crystal_stone", 3)).error,
                (await account.Exchange("universal_crystal_stone", -1)).error,
                (await account.Exchange("x", 1)).error
            )
        );
        Assert.True((await account.Exchange("universal_crystal_stone", 2)).ok);
        // The repeated exchange costs nothing, and tells of both.
        ShopExecuteExchangeResponseFb again = await account.Exchange("universal_crystal_stone", 3, "a");
        Assert.Equal((true, 5, 0), (again.idempotent, again.purchasedCount, again.remainingPurchaseCount));
        Assert.True((await account.Exchange("universal_equipment_ticket", 1)).ok);
        Assert.Equal(
            (15, 125),
            (
                await account.Balance("CrystalStone"),
                (await account.Ask<WalletPersistentStateResponse>("walletGetPersistentState")).universalFragment
            )
        );
        Assert.Equal("equipment_ticket_normal", Assert.Single((await account.Bag()).entries).itemId);
        account.WaitDays(1);
        ShopExchangeShopPageFb page = (
            await account.Ask<ShopExchangeShopConfigResponse>(
                "gameShopGetExchangeShopConfig",
                new ShopExchangeShopConfigRequest()
            )
        ).pages.Single(static page => page.pageId == "universal-fragments");
        int sold = OneAccount.Content.Get<ExchangePage>(page.pageId).offers.Count;
        Assert.Equal(
            (sold, "universalFragment", 10, "CrystalStone", 5),
            (
                page.costItems.Count,
                page.costItems[0].itemKey,
                page.costItems[0].amount,
                page.rewardItems[0].itemKey,
                page.rewardItems[0].remainingPurchaseCount
            )
        );
    }

    [Fact]
    public async Task Chocolate_that_spoils_first_is_eaten_first()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        await account.Collect("chocolate", 4);
        await account.ClaimLetter("welcome");
        ChocolateUseResponse one = await Use(1, "auto", "", "a");
        Assert.Equal(
            (2, 4, 60 - OneAccount.RunPrice),
            (one.timedChocolateBatches[0].count, one.normalChocolateCount, one.satietyState.satiety)
        );
        // Chocolate that is thrown away gives nothing. Without the name of a batch it is the plain one.
        Assert.Equal(
            (3, 60 - OneAccount.RunPrice),
            ((await Use(1, "discard")).normalChocolateCount, (await Use(1, "discard", "1")).satietyState.satiety)
        );
        ChocolateUseResponse all = await Use(4, "auto", "", "b");
        Assert.Equal((0, 0, 90), (all.timedChocolateBatches.Count, all.normalChocolateCount, all.satietyState.satiety));
        // The first answer was lost, and much has happened since.
        Assert.Equal(
            (0, 90),
            (
                (await Use(1, "auto", "", "a")).timedChocolateBatches.Count,
                (await Use(1, "auto", "", "a")).satietyState.satiety
            )
        );
        foreach (
            string lie in (string[])
                [
                    """{"count":1,"mode":"auto"}""",
                    """{"count":-1,"mode":"auto"}""",
                    """{"count":1,"mode":"batch"}""",
                    """{"count":1,"mode":"batch","batchId":"1"}""",
                ]
        )
            Assert.Equal(400, (await account.Player.Send("walletUseChocolate", lie)).Status);

        Task<ChocolateUseResponse> Use(int count, string mode, string batch = "", string key = "") =>
            account.Ask<ChocolateUseResponse>(
                "walletUseChocolate",
                new ChocolateUseRequest
                {
                    count = count,
                    mode = mode,
                    batchId = batch,
                    idempotencyKey = key,
                }
            );
    }

    [Fact]
    public async Task Chocolate_keeps_for_a_week()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.ClaimLetter("welcome");
        account.WaitMinutes(7 * 24 * 60 - 1);
        Assert.Equal(3, Assert.Single((await account.Bag()).timedChocolateBatches).count);
        account.WaitMinutes(1);
        Assert.Empty((await account.Bag()).timedChocolateBatches);
    }
}
