/*
 * Tests what an account is given and what it can do with it: letters, daily gifts, the exchange of
 * fragments and chocolate. Each test starts an account of its own, whose clock stands still until
 * the test moves it, and then compares the server's answers with balances worked out by hand. Many
 * requests carry a key by which the server knows a repetition; a repeated request gives and takes
 * nothing more, though its answer may tell the state of today. The helpers at the end bring an
 * account into the state that a test needs, with a run for fragments and with a run and a letter
 * for chocolate.
 */
using Xunit;

public sealed class RewardsTests
{
    /// <summary>
    /// The daily season that TakeGift and AskForGift claim from; newcomers have another one beside
    /// it.
    /// </summary>
    const string Season = "daily_2026_normal",
        StoneOffer = "universal_crystal_stone";

    /// <summary>What a stone costs there, in fragments.</summary>
    const int StonePrice = 10;

    [Fact]
    public async Task A_letter_pays_once_and_says_what_there_is_then()
    {
        await using OneAccount account = await OneAccount.Start();
        MailboxBackendEntry letter = Assert.Single(await account.Letters());
        Assert.Equal(("unclaimed", "letter.welcome"), (letter.status, letter.subject));
        Assert.Equal(("StarGem", 100), (letter.rewards[0].id, letter.rewards[0].count));
        // The order counts: the first claim pays, the second repeats its key, and the third comes
        // with a new key to a letter that is already empty.
        MailClaimResponse first = await account.ClaimLetter(letter.mailId, "a"),
            again = await account.ClaimLetter(letter.mailId, "a"),
            other = await account.ClaimLetter(letter.mailId, "b");
        // The final count is what he has after the gift, so he had 300 gems before and no
        // chocolate of this kind.
        Assert.Equal(
            "StarGem +100 = 400 in the wallet, timed_chocolate +3 = 3 in the inventory",
            string.Join(
                ", ",
                first.rewards.Select(reward =>
                    $"{reward.itemId} +{reward.count} = {reward.finalCount} in the {reward.channel}"
                )
            )
        );
        // The repetition tells of both gifts again, so a player whose first answer was lost still
        // learns what he got.
        Assert.Equal((true, true, 2), (again.ok, again.idempotent, again.rewards.Count));
        // Another key is no error either, but its list of gifts is empty.
        Assert.Equal((true, true, 0), (other.ok, other.idempotent, other.rewards.Count));
        // Three claims have paid the 100 gems once.
        Assert.Equal(OneAccount.FirstGems + 100, await account.Balance("StarGem"));
    }

    [Fact]
    public async Task The_mailbox_has_a_badge_until_its_gifts_are_taken()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.True(await HasBadge());
        // The letter itself is still there; it is the gift inside that makes the badge.
        await account.ClaimLetter("welcome");
        Assert.False(await HasBadge());

        async Task<bool> HasBadge() =>
            (
                await account.Ask<StartupBadgeSummaryResponse>(
                    "startupGetBadgeSummary",
                    new StartupBadgeSummaryRequest()
                )
            ).mailHasClaimable;
    }

    [Fact]
    public async Task A_letter_that_was_thrown_away_is_gone()
    {
        await using OneAccount account = await OneAccount.Start();
        // The gifts are taken first, so the letter that is thrown away is an empty one.
        await account.ClaimLetter("welcome", "a");
        Assert.Equal(1, await Delete());
        // To delete it again is no error, but nothing is counted.
        Assert.Equal(0, await Delete());
        Assert.Empty(await account.Letters());
        Assert.Equal("ERR_MAIL_NOT_FOUND", (await account.ClaimLetter("welcome", "b")).error);

        async Task<int> Delete() =>
            (
                await account.Ask<MailDeleteResponse>(
                    "mailDeleteMails",
                    new MailDeleteRequest { mailIds = ["welcome"] }
                )
            ).deletedCount;
    }

    [Fact]
    public async Task A_mail_that_has_expired_is_gone_with_its_gifts()
    {
        Content content = SteadyContent.Read();
        // The change has to be made before the server starts with this content. Single also fails
        // if the content should come to hold a second letter for everybody.
        content.All<MailOffer>().Single(static mail => mail.isForAll).days = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        MailboxBackendEntry mail = Assert.Single(await account.Letters());
        Assert.Equal(2 * GameDays.DayMs, mail.expiresAt - mail.receivedAt);
        account.WaitDays(2);
        // After the two days the letter is gone from the list, and a claim by its id finds
        // nothing.
        Assert.Equal(
            (0, "ERR_MAIL_NOT_FOUND"),
            ((await account.Letters()).Count, (await account.ClaimLetter(mail.mailId)).error)
        );
        // Claiming many letters at once reports no gifts for the one that has expired, where the
        // single claim has an error.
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
    public async Task Each_day_has_one_gift()
    {
        await using OneAccount account = await OneAccount.Start();
        // Days are counted from 0, so on his first day the gift with index 1 is still to come.
        Assert.Equal("not today", await TakeGift(account, 1));
        Assert.Equal("StarGem 20", await TakeGift(account, 0));
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 0));
        // Once the gift of today is taken, the next one gets this answer too, and no longer "not
        // today".
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 1));
    }

    [Fact]
    public async Task A_repeated_answer_tells_whether_there_is_a_gift_today()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.False((await AskForGift(account, 0, "first")).idempotent);
        DailyClaimResponse again = await AskForGift(account, 0, "first");
        // He has just taken the gift, so there is none left for today.
        Assert.Equal((true, false), (again.idempotent, again.statusAfterClaim.canClaimToday));
        account.WaitDays(5);
        // The key and the day are the same as five days ago, but the status in the answer is that
        // of now, when the next gift waits.
        Assert.True((await AskForGift(account, 0, "first")).statusAfterClaim.canClaimToday);
    }

    [Fact]
    public async Task Whoever_stays_away_loses_no_gift_and_after_the_last_one_they_begin_anew()
    {
        // The season has two such weeks, one gift for each of 14 days, with the same gifts in
        // both.
        string[] week =
        [
            "StarGem 20",
            "StarSeed 500",
            "GoldenKey 1",
            "StarGem 30",
            "Chocolate 1",
            "Grindstone 50",
            "CrystalStone 10",
        ];
        await using OneAccount account = await OneAccount.Start();
        List<string> gifts = [await TakeGift(account, 0)];
        account.WaitDays(5);
        Assert.Equal("daily_gift_already_claimed", await TakeGift(account, 0));
        // Five days have passed, yet the next gift is the one with index 1: gifts go by how many
        // were taken, not by the calendar.
        gifts.Add(await TakeGift(account, 1));
        // Indices 2 to 13 are twelve gifts, which with the two before make fourteen.
        for (int day = 2; day < 14; day++)
        {
            account.WaitDays(1);
            gifts.Add(await TakeGift(account, day));
        }
        // The comparison overlooks capitals, so the spelling of an id may differ between the list
        // and the answer.
        Assert.Equal([.. week, .. week], gifts, StringComparer.OrdinalIgnoreCase);
        DailyStatusResponse full = await account.Ask<DailyStatusResponse>(
            "dailyGetStatus",
            new DailyStatusRequest { seasonId = Season }
        );
        Assert.Equal((14, 14, 14), (full.currentDay, full.claimedIndices.Count, full.seasonRewards.Count));
        // With the last gift taken the season ends on that same day, so there is nothing more to
        // claim until tomorrow.
        Assert.Equal((false, full.lastClaimDate), (full.canClaimToday, full.endDate));
        account.WaitDays(1);
        // Index 0 can be claimed again, which it couldn't while the first round lasted.
        Assert.Equal("StarGem 20", await TakeGift(account, 0));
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
        // A day more or less than thirty is allowed for.
        Assert.InRange(
            DateOnly.ParseExact(end, "yyyy-MM-dd").DayNumber
                - DateOnly.FromDateTime(account.Clock.GetUtcNow().UtcDateTime).DayNumber,
            29,
            31
        );
        int taken = 0;
        // The clock moves in the head of the loop, so a visit without a gift, which ends in
        // continue, still lets the days pass.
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
            // The server says which gift is next, so a day of absence makes no difference to the
            // index that is asked for. The key differs at each visit, or the claim would count as
            // a repetition.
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
        // After the forty days the season of the newcomers is no longer shown, and the usual one
        // remains.
        Assert.Single((await account.Ask<DailyOverviewResponse>("dailyGetOverview")).seasons);
    }

    [Fact]
    public async Task An_exchange_costs_what_it_says()
    {
        const int Found = 200,
            TicketPrice = 25;
        await using OneAccount account = await OneAccount.Start();
        // This comes before the fragments are found, when he has nothing to pay with.
        Assert.Equal("ERR_INSUFFICIENT_CURRENCY", (await account.Exchange(StoneOffer, 1)).error);
        await FindFragments(account, Found);
        Assert.True((await account.Exchange(StoneOffer, 5)).ok);
        Assert.True((await account.Exchange("universal_equipment_ticket", 1)).ok);
        // He had 10 stones from the start, as the balance shows after five were bought.
        Assert.Equal(10 + 5, await account.Balance("CrystalStone"));
        Assert.Equal("equipment_ticket_normal", Assert.Single((await account.Bag()).entries).itemId);
        // 200 - 5 * 10 - 25 leaves 125 fragments.
        Assert.Equal(Found - 5 * StonePrice - TicketPrice, await Fragments(account));
    }

    [Fact]
    public async Task An_exchange_ends_for_the_day_and_costs_nothing_when_it_is_repeated()
    {
        await using OneAccount account = await OneAccount.Start();
        await FindFragments(account, 200);
        ShopExecuteExchangeResponseFb three = await account.Exchange(StoneOffer, 3, "a");
        // Five may be bought a day, so after three there are two left.
        Assert.Equal(
            (true, 3, 5, 2),
            (three.ok, three.purchasedCount, three.maxPurchasePerUser, three.remainingPurchaseCount)
        );
        // Three are more than the two that are left, and the exchange is refused as a whole
        // instead of being cut down to two.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Exchange(StoneOffer, 3)).error);
        // A negative count gets the same refusal, or else it would give fragments back.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Exchange(StoneOffer, -1)).error);
        Assert.Equal("ERR_EXCHANGE_UNKNOWN", (await account.Exchange("x", 1)).error);
        Assert.True((await account.Exchange(StoneOffer, 2)).ok);
        // The repeated exchange tells of all that was bought today.
        ShopExecuteExchangeResponseFb again = await account.Exchange(StoneOffer, 3, "a");
        // The first exchange was for three, but its repetition tells of five and of none left.
        Assert.Equal((true, 5, 0), (again.idempotent, again.purchasedCount, again.remainingPurchaseCount));
        Assert.Equal(10 + 5, await account.Balance("CrystalStone"));
        // Five stones have been paid, not eight: 200 - 50 = 150.
        Assert.Equal(200 - 5 * StonePrice, await Fragments(account));
        account.WaitDays(1);
        // The limit counts by the day, so all five can be bought again. The stone is the first on
        // the page.
        Assert.Equal(5, (await FragmentsPage(account)).rewardItems[0].remainingPurchaseCount);
    }

    [Fact]
    public async Task A_page_of_the_exchange_shows_each_offer_with_its_price()
    {
        await using OneAccount account = await OneAccount.Start();
        ShopExchangeShopPageFb page = await FragmentsPage(account);
        // The page has a price for each offer of the content, so an offer that gets lost on the
        // way would be noticed.
        Assert.Equal(OneAccount.Content.Get<ExchangePage>(page.pageId).offers.Count, page.costItems.Count);
        // This holds the constant to the real price, on which the sums of the other tests rest.
        Assert.Equal(("universalFragment", StonePrice), (page.costItems[0].itemKey, page.costItems[0].amount));
        Assert.Equal("CrystalStone", page.rewardItems[0].itemKey);
    }

    [Fact]
    public async Task Chocolate_that_spoils_first_is_eaten_first()
    {
        const int OfChocolate = 10;
        await using OneAccount account = await StartWithChocolate();
        int stamina = (await account.Satiety()).satiety;
        ChocolateUseResponse one = await Eat(account, 1, "one");
        // He began with three that spoil and four that don't; the one that he ate came from the
        // three.
        Assert.Equal((2, 4), (one.timedChocolateBatches[0].count, one.normalChocolateCount));
        Assert.Equal(stamina + OfChocolate, one.satietyState.satiety);
        ChocolateUseResponse four = await Eat(account, 4, "four");
        // Four are more than the two left that spoil, so two more come from the plain ones: 2 + 2
        // = 4. An empty batch leaves the list instead of staying with a count of 0.
        Assert.Equal((0, 2), (four.timedChocolateBatches.Count, four.normalChocolateCount));
        // Stamina is counted from the beginning: one and four chocolates give 5 * 10.
        Assert.Equal(stamina + 5 * OfChocolate, four.satietyState.satiety);
        // The first answer was lost, and much has happened since.
        ChocolateUseResponse again = await Eat(account, 1, "one");
        // The counts and the stamina are those of now, not the 2 and 4 of the first answer, and
        // nothing more was eaten.
        Assert.Equal((0, 2), (again.timedChocolateBatches.Count, again.normalChocolateCount));
        Assert.Equal(stamina + 5 * OfChocolate, again.satietyState.satiety);
    }

    [Fact]
    public async Task Chocolate_that_is_thrown_away_gives_no_stamina()
    {
        await using OneAccount account = await StartWithChocolate();
        int stamina = (await account.Satiety()).satiety;
        // Without the name of a batch it is the chocolate that never spoils.
        ChocolateUseResponse plain = await Use(account, 1, "discard");
        // One of the four plain ones is gone, and the batch that spoils is untouched.
        Assert.Equal((3, 3), (plain.timedChocolateBatches[0].count, plain.normalChocolateCount));
        // With the id of the batch it is the other way round: three become two, and the plain ones
        // stay at three.
        ChocolateUseResponse timed = await Use(account, 1, "discard", batch: "1");
        Assert.Equal((2, 3), (timed.timedChocolateBatches[0].count, timed.normalChocolateCount));
        Assert.Equal(stamina, timed.satietyState.satiety);
    }

    [Fact]
    public async Task Nobody_eats_chocolate_that_he_does_not_have()
    {
        await using OneAccount account = await StartWithChocolate();
        // All seven are eaten first, so even a count of one is a lie in the cases below.
        await Eat(account, 3 + 4, "all");
        // The cases are one more than he has, a negative count, a batch without its id, and a
        // batch that is used up. They are sent as plain JSON to see the status of the answer, and
        // the text stands on both sides of the comparison so that a failure shows which case it
        // was.
        foreach (
            string lie in (string[])
                [
                    """{"count":1,"mode":"auto"}""",
                    """{"count":-1,"mode":"auto"}""",
                    """{"count":1,"mode":"batch"}""",
                    """{"count":1,"mode":"batch","batchId":"1"}""",
                ]
        )
            Assert.Equal((lie, 400), (lie, (await account.Player.Send("walletUseChocolate", lie)).Status));
    }

    [Fact]
    public async Task Chocolate_keeps_for_a_week()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.ClaimLetter("welcome");
        // One minute short of a week, 10079 minutes after the letter was opened, the three are
        // still good.
        account.WaitMinutes(7 * 24 * 60 - 1);
        Assert.Equal(3, Assert.Single((await account.Bag()).timedChocolateBatches).count);
        // With this minute the week is full, and the batch is gone from the bag at that moment,
        // not later.
        account.WaitMinutes(1);
        Assert.Empty((await account.Bag()).timedChocolateBatches);
    }

    /// <summary>Takes a gift of the season. Returns what it was, or why there was none.</summary>
    static async Task<string> TakeGift(OneAccount account, int day)
    {
        // A fresh key makes each call a claim of its own; with a fixed one a second call would be
        // answered as a repetition.
        DailyClaimResponse answer = await AskForGift(account, day, $"{Guid.NewGuid()}");
        // A gift is told as its id and count, such as "StarGem 20", so gifts and errors can be
        // compared as plain texts.
        return answer.ok ? $"{answer.rewards[0].itemId} {answer.rewards[0].count}" : answer.error;
    }

    static Task<DailyClaimResponse> AskForGift(OneAccount account, int day, string key) =>
        account.Ask<DailyClaimResponse>(
            "dailyClaimReward",
            new DailyClaimRequest
            {
                seasonId = Season,
                day = day,
                idempotencyKey = key,
            }
        );

    /// <summary>Finds them in a run: what lies on its floors is enough for these tests.</summary>
    static async Task FindFragments(OneAccount account, int count)
    {
        // Fragments are collected within a run, so the account has to enter one first and let a
        // minute pass in it. The check stops a test here if the find is refused, before its sums
        // go wrong.
        await account.Enter(0);
        account.WaitMinutes(1);
        Assert.True((await account.Collect("universalFragment", count)).ok);
    }

    static async Task<int> Fragments(OneAccount account) =>
        (await account.Ask<WalletPersistentStateResponse>("walletGetPersistentState")).universalFragment;

    /// <summary>
    /// The answer holds the pages of the exchange; Single fails if the one for fragments is missing
    /// or there twice.
    /// </summary>
    static async Task<ShopExchangeShopPageFb> FragmentsPage(OneAccount account) =>
        (
            await account.Ask<ShopExchangeShopConfigResponse>(
                "gameShopGetExchangeShopConfig",
                new ShopExchangeShopConfigRequest()
            )
        ).pages.Single(static page => page.pageId == "universal-fragments");

    /// <summary>An account that has paid for a run, with three chocolates that spoil and four that don't.</summary>
    static async Task<OneAccount> StartWithChocolate()
    {
        // The account is handed over open, so the caller has to dispose of it.
        OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        // The answer tells how many plain chocolates he has now, so 4 also shows that he began
        // with none.
        Assert.Equal(4, (await account.Collect("chocolate", 4)).chocolate);
        // The three that spoil come from the welcome letter, which makes them the first batch,
        // with the id "1".
        await account.ClaimLetter("welcome");
        return account;
    }

    /// <summary>
    /// In the mode "auto" the server chooses which chocolate goes first. A test that repeats a meal
    /// has to pass the same key again.
    /// </summary>
    static Task<ChocolateUseResponse> Eat(OneAccount account, int count, string key) =>
        Use(account, count, "auto", key: key);

    /// <summary>
    /// The mode is "auto", "discard" or "batch". For "discard" the batch says which chocolate goes,
    /// and without it a plain one does.
    /// </summary>
    static Task<ChocolateUseResponse> Use(
        OneAccount account,
        int count,
        string mode,
        string batch = "",
        string key = ""
    ) =>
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
