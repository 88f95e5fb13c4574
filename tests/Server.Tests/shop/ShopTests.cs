/*
 * Checks what the server sells and gives away: things for star gems, memberships, satiety, daily
 * gems and tickets, and pages and boards that come and go. Each test starts its own account, acts
 * through server functions and moves the account's clock to cross days. Helpers such as Owned,
 * TicketsOfToday and AskForTickets fold an answer into one line of text, so that a whole state is
 * compared at once. Idempotency keys matter throughout: the same key repeats an earlier wish, and
 * a new key makes a new one.
 */
using Server;
using Xunit;

public sealed class ShopTests
{
    /// <summary>
    /// 19:00 UTC is 04:00 in Korea, nine hours ahead, so 60 minutes are left until the shop's day
    /// turns at 05:00.
    /// </summary>
    static readonly DateTimeOffset _anHourBeforeTheNextDay = new(2026, 3, 1, 19, 0, 0, TimeSpan.Zero);

    /// <summary>
    /// Each row gives the item, the count, the expected error, the gems left of 300 and how many
    /// are owned afterwards. A shard costs 1 gem, a catalyst or crystal stone 100: three catalysts
    /// take all 300, and a fourth would need 400. A thousand shards are refused for their quantity
    /// and not for the missing gems, so the quantity is checked first.
    /// </summary>
    [Theory]
    [InlineData("StoneShard", 10, "", 290, 10)]
    [InlineData("PickupCatalystStone", 3, "", 0, 3)]
    [InlineData("CrystalStone", 1, "", 200, 11)]
    [InlineData("PickupCatalystStone", 4, "ERR_INSUFFICIENT_CURRENCY", 300, 0)]
    [InlineData("StoneShard", 0, "ERR_INVALID_QUANTITY", 300, 0)]
    [InlineData("StoneShard", 1000, "ERR_INVALID_QUANTITY", 300, 0)]
    [InlineData("StarGem", 1, "ERR_INVALID_ITEM", 300, 0)]
    public async Task Things_cost_what_the_server_says(string item, int count, string error, int gemsLeft, int owned)
    {
        await using OneAccount account = await OneAccount.Start();
        WalletBuyShopItemResponse answer = await Buy(account, item, count);
        // A refused answer still lists the balances but has no rewards, which counts as 0 here.
        // finalCount is the total owned: one crystal stone on top of the first 10 gives 11.
        Assert.Equal(
            (error.Length == 0, error, gemsLeft, owned),
            (
                answer.ok,
                answer.error,
                (int)answer.entries.Single(static own => own.currency == "StarGem").amount,
                answer.inventoryRewards?[0].finalCount ?? 0
            )
        );
        // The same press again costs nothing.
        WalletBuyShopItemResponse again = await Buy(account, item, count);
        // A refused press is not remembered as done: its repetition is judged anew and not marked
        // idempotent.
        Assert.Equal((error.Length == 0, gemsLeft), (again.idempotent, await account.Balance("StarGem")));
    }

    [Fact]
    public async Task Memberships_are_won_last_and_begin_anew()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ad_removal:active:for ever", await Owned(account));
        await account.WinFirst(4);
        Assert.Equal("ad_removal:active:for ever", await Owned(account));
        // The membership appears only after this win; those before it leave the list as it was.
        await account.Win(4);
        Assert.Equal("ad_removal:active:for ever membership_fullness:active:28", await Owned(account));
        Assert.Equal(80, (await account.Satiety()).maxSatiety);

        account.WaitDays(20);
        Assert.Equal(80, (await account.Satiety()).satiety);
        // Eight of the 28 days are left here. Winning again sets the term back to 28 and does not
        // add up to 36.
        await account.Win(4);
        Assert.Equal("ad_removal:active:for ever membership_fullness:active:28", await Owned(account));
        // Two wins, but one letter.
        Assert.Single(await account.Letters(), static letter => letter.mailId == "membership_fullness");
        // Exactly 28 days after the second win the term is over, with no part of a day left.
        account.WaitDays(28);
        Assert.Equal("ad_removal:active:for ever membership_fullness:expired:0", await Owned(account));
        // What has grown stays, and no more grows.
        WalletSatietyResponse after = await account.Satiety();
        // The limit falls from 80 back to 50, while the 80 that were reached are kept above it.
        Assert.Equal((50, 80), (after.maxSatiety, after.satiety));
    }

    [Fact]
    public async Task Nobody_pays_for_satiety_that_he_would_not_get()
    {
        await using OneAccount account = await OneAccount.Start();
        for (int times = 0; times < 5; times++)
        {
            // Paying and filling are two separate calls. The payment itself has to know the day's
            // limit, or gems would be gone before the filling is refused.
            Assert.True((await account.Earn("StarGem", -30, "SatietyCharge")).ok);
            Assert.True(
                (
                    await account.Ask<WalletSatietyResponse>(
                        "gameWalletAddSatiety",
                        new WalletAddSatietyRequest { amount = 10, source = "gem" }
                    )
                ).ok
            );
        }
        // Five times 30 leave 150 of 300 gems, enough for a sixth, so it is the limit that refuses
        // and not the purse.
        WalletMutateCurrencyResponse sixth = await account.Earn("StarGem", -30, "SatietyCharge");
        Assert.Equal((false, 150), (sixth.ok, sixth.balance));
    }

    /// <summary>A day of the shop begins at five in Korea.</summary>
    [Fact]
    public async Task Star_gems_are_there_once_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        account.Clock.AdjustTime(_anHourBeforeTheNextDay);
        Assert.Equal("now", await Status());
        Assert.Equal("gems +10 = 310, tickets +1 = 1", await Claim("a"));
        // The repeated key gets the first answer again, "+10" included, but the balance stays at
        // 310.
        Assert.Equal("gems +10 = 310, tickets +1 = 1", await Claim("a"));
        // A new key on the same day is a second wish, and it is refused with nothing added.
        Assert.Equal("refused: gems +0 = 310, tickets +0 = 1", await Claim("b"));
        Assert.Equal("in 3600 seconds", await Status());
        account.WaitMinutes(60);
        Assert.Equal("now", await Status());
        Assert.Equal("gems +10 = 320, tickets +1 = 2", await Claim("c"));

        async Task<string> Status()
        {
            MembershipDailyStarGemStatusResponse told = await account.Ask<MembershipDailyStarGemStatusResponse>(
                "membershipGetDailyStarGemStatus"
            );
            Assert.True(told.ok);
            // Both fields tell the same thing and must agree: no seconds remain exactly when the
            // gems can be claimed.
            Assert.Equal(told.canClaim, told.remainingSeconds == 0);
            return told.canClaim ? "now" : $"in {told.remainingSeconds} seconds";
        }

        async Task<string> Claim(string key)
        {
            MembershipClaimDailyStarGemResponse answer = await account.Ask<MembershipClaimDailyStarGemResponse>(
                "gameMembershipClaimDailyStarGem",
                new MembershipClaimDailyStarGemRequest { idempotencyKey = key }
            );
            return (answer.ok ? "" : "refused: ")
                + $"gems +{answer.starGemAmount} = {answer.newStarGemBalance}, "
                + $"tickets +{answer.accelerationTicketAmount} = {answer.newAccelerationTicketBalance}";
        }
    }

    /// <summary>He took three on a long train ride, and the fourth on another device.</summary>
    [Fact]
    public async Task Gifts_that_were_taken_without_a_line_are_paid_though_the_next_was_had_before()
    {
        await using OneAccount account = await OneAccount.Start();
        List<string> days = [];
        // Notes the keys of three days without claiming them. The clock moves after each, so it
        // stands on the fourth day when the loop ends.
        for (int day = 0; day < 3; day++, account.WaitDays(1))
            days.Add(Today());
        // The newest day is claimed first. A server that kept just the last claimed day would then
        // refuse the three older ones.
        Assert.True(await Claim(Today()));
        foreach (string day in days)
            Assert.True(await Claim(day));
        // The key is new, so this is no repetition, but the day in it has been paid already.
        Assert.False(await Claim($"again:{days[0]}"));
        account.WaitDays(1);
        Assert.True(await Claim(Today()));

        // Builds the key of the shop's day from the account's clock, with the shop's own hour and
        // offset, so it changes when the shop's day turns and not at midnight.
        string Today() =>
            GameDays.KeyAt(
                account.Clock.GetUtcNow().ToUnixTimeMilliseconds(),
                GameDays.OffsetMinutes,
                GameDays.ShopHour,
                firstUtcResetMs: 0
            );

        // The day travels inside the idempotency key, which is how a late claim says which day it
        // is for.
        async Task<bool> Claim(string day) =>
            (
                await account.Ask<MembershipClaimDailyStarGemResponse>(
                    "gameMembershipClaimDailyStarGem",
                    new MembershipClaimDailyStarGemRequest { idempotencyKey = $"claim_stargem:{day}" }
                )
            ).ok;
    }

    [Fact]
    public async Task An_acceleration_ticket_lies_in_the_supply_of_each_day()
    {
        await using OneAccount account = await OneAccount.Start();
        account.Clock.AdjustTime(_anHourBeforeTheNextDay);
        Assert.Equal("1 given, 3 sold for 50 gems each, 60 minutes left", await TicketsOfToday(account));
        // The supply brings 10 gems along with the ticket, 300 to 310, and takes nothing from the
        // three that are for sale.
        Assert.Equal("310 gems, 1 tickets, 3 more today", await Claim("a"));
        Assert.Equal("ERR_PACKAGE_DAILY_SUPPLY_ALREADY_CLAIMED: 310 gems, 1 tickets, 3 more today", await Claim("b"));
        Assert.Equal("0 given, 3 sold for 50 gems each, 60 minutes left", await TicketsOfToday(account));
        account.WaitMinutes(60);
        // A full day lies ahead right after the turn: 24 * 60 = 1440 minutes.
        Assert.Equal("1 given, 3 sold for 50 gems each, 1440 minutes left", await TicketsOfToday(account));

        Task<string> Claim(string key) =>
            AskForTickets(
                account,
                "gameSweepTicketClaimPackageDailySupply",
                new SweepTicketIdempotentRequest { idempotencyKey = key }
            );
    }

    [Fact]
    public async Task Three_acceleration_tickets_are_sold_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        account.Clock.AdjustTime(_anHourBeforeTheNextDay);
        Assert.Equal("200 gems, 2 tickets, 1 more today", await Buy("a", 2));
        // One is left and two are wanted: the whole purchase is refused, and the answer still
        // tells what there is.
        Assert.Equal("ERR_SWEEP_TICKET_DAILY_LIMIT: 200 gems, 2 tickets, 1 more today", await Buy("b", 2));
        Assert.Equal("ERR_INVALID_QUANTITY: 200 gems, 2 tickets, 1 more today", await Buy("c", 0));
        Assert.Equal("150 gems, 3 tickets, 0 more today", await Buy("d", 1));
        // A repeated answer tells what there is now.
        Assert.Equal("150 gems, 3 tickets, 0 more today", await Buy("a", 2));
        // Buying does not use up the ticket that is given.
        Assert.Equal("1 given, 0 sold for 50 gems each, 60 minutes left", await TicketsOfToday(account));
        account.WaitMinutes(60);
        Assert.Equal("0 gems, 6 tickets, 0 more today", await Buy("e", 3));
        account.WaitDays(1);
        // The new day allows three again, so here it is the empty purse that refuses.
        Assert.Equal("ERR_NOT_ENOUGH_STARGEM: 0 gems, 6 tickets, 3 more today", await Buy("f", 1));

        Task<string> Buy(string key, int count) =>
            AskForTickets(
                account,
                "gameSweepTicketPurchaseDaily",
                new SweepTicketPurchaseRequest { idempotencyKey = key, quantity = count }
            );
    }

    [Fact]
    public async Task A_page_that_comes_and_goes_says_when_and_sells_only_then()
    {
        // The content is changed before the account starts, because the account is started with
        // it.
        Content content = SteadyContent.Read();
        ExchangePage shells = content.All<ExchangePage>().Single(static page => page.paidWith == ItemIDType.EventCoin);
        // Open on days 1 to 21 of every 28, which makes 21 open days and 7 closed ones.
        shells.round = new()
        {
            days = 28,
            first = 1,
            last = 21,
        };
        // Enough coins for an exchange on each open day, so that a refusal can only come from the
        // calendar.
        content.Get<Economy>(Economy.ResourceName).newAccount["eventCoin"] = 5000;
        await using OneAccount account = await OneAccount.Start(content: content);
        int open = 0;
        // 28 days cover one whole round wherever in it the clock starts, so the count of open days
        // must be 21.
        for (int day = 0; day < 28; day++, account.WaitDays(1))
        {
            long now = account.Clock.GetUtcNow().ToUnixTimeMilliseconds();
            ShopExchangeShopPageFb page = (
                await account.Ask<ShopExchangeShopConfigResponse>(
                    "gameShopGetExchangeShopConfig",
                    new ShopExchangeShopConfigRequest()
                )
            ).pages.Single(page => page.pageId == shells.Name);
            Assert.Equal(21 * GameDays.DayMs, page.effectiveUntilMs - page.effectiveFromMs);
            // The end lies ahead even on a closed day, when the page tells of its next opening. On
            // the first closed day that is 7 + 21 = 28 days away, the most there can be.
            Assert.InRange(page.effectiveUntilMs, now + 1, now + 28 * GameDays.DayMs);
            // The end is known to lie ahead, so the start alone decides whether the page is open.
            bool isOpen = page.effectiveFromMs <= now;
            if (isOpen)
                open++;
            // A key for each day keeps an exchange from being taken for a repetition of an earlier
            // one.
            Assert.Equal(
                isOpen ? "" : "ERR_EXCHANGE_CLOSED",
                (await account.Exchange("shells_crystal_stone", key: $"{day}")).error
            );
        }
        Assert.Equal(21, open);
    }

    [Fact]
    public async Task There_is_always_one_board_of_prizes()
    {
        await using OneAccount account = await OneAccount.Start();
        HashSet<string> boards = [];
        for (int day = 0; day < 28; day++, account.WaitDays(1))
        {
            GachaDimensionBannerFb board = Assert.Single(
                (
                    await account.Ask<GachaDimensionSummonConfigResponse>(
                        "gachaGetDimensionSummonConfig",
                        new GachaDimensionSummonConfigRequest()
                    )
                ).banners
            );
            // Index 4 is the middle of the nine places 0 to 8.
            Assert.Equal((9, 9, 4), (board.pool.Count, board.costs.Count, board.specialPoolIndex));
            // Id and end together name one turn of a board, so the set grows when a new turn
            // begins and not with each day.
            boards.Add($"{board.id} {board.endUtc}");
        }
        // Each lasts half of that time.
        Assert.InRange(boards.Count, 2, 3);
    }

    /// <summary>
    /// An empty text means no entitlement at all: with the store on trial, a new account does not
    /// have the removal of advertisements.
    /// </summary>
    [Theory]
    [InlineData(StoreMode.Closed, "ad_removal:active:for ever")]
    [InlineData(StoreMode.Trial, "")]
    public async Task Where_nothing_is_sold_nobody_has_to_watch_advertisements(StoreMode store, string owned)
    {
        await using OneAccount account = await OneAccount.Start(store: store);
        Assert.Equal(owned, await Owned(account));
    }

    /// <summary>How many tickets are still given and sold today, and how long the day lasts.</summary>
    static async Task<string> TicketsOfToday(OneAccount account)
    {
        SweepTicketDailyEconomyStatusResponse told = await account.Ask<SweepTicketDailyEconomyStatusResponse>(
            "gameSweepTicketGetDailyEconomyStatus"
        );
        Assert.True(told.ok);
        // Divided as a double, so a day that is off by seconds shows as a fraction and fails the
        // comparison.
        double left = (told.nextResetUtcMs - account.Clock.GetUtcNow().ToUnixTimeMilliseconds()) / 60_000d;
        return $"{(told.packageDailyCanClaim ? 1 : 0)} given, {told.dailyTicketPurchaseRemaining} sold for "
            + $"{told.dailyTicketPriceStarGem} gems each, {left} minutes left";
    }

    /// <returns>What there is then, after the reason if it was refused.</returns>
    static async Task<string> AskForTickets(OneAccount account, string function, object asked)
    {
        SweepTicketEconomyMutationResponse answer = await account.Ask<SweepTicketEconomyMutationResponse>(
            function,
            asked
        );
        return (answer.error.Length > 0 ? $"{answer.error}: " : "")
            + $"{answer.newStarGemBalance} gems, {answer.newAccelerationTicketBalance} tickets, "
            + $"{answer.dailyTicketPurchaseRemaining} more today";
    }

    /// <summary>
    /// The key is the same for each call, so a second one within a test repeats the first. A test
    /// that wants two real purchases needs another key.
    /// </summary>
    static Task<WalletBuyShopItemResponse> Buy(OneAccount account, string item, int count) =>
        account.Ask<WalletBuyShopItemResponse>(
            "walletBuyShopItemSecure",
            new WalletBuyShopItemRequest
            {
                itemType = item,
                quantity = count,
                idempotencyKey = "press",
            }
        );

    /// <summary>
    /// Writes each entitlement as id:status:days, in the order in which the server lists them; the
    /// expected texts depend on that order.
    /// </summary>
    static async Task<string> Owned(OneAccount account)
    {
        var asked = new IapRestoreEntitlementsRequest();
        long now = account.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        return string.Join(
            ' ',
            (await account.Ask<IapRestoreEntitlementsResponse>("iapRestoreEntitlements", asked)).entitlements.Select(
                one =>
                {
                    // A day that has begun counts as whole: 27.5 days left give 28, and the exact
                    // end gives 0. A permanent entitlement shows "for ever" whatever this number
                    // is.
                    double days = Math.Ceiling((one.expiresAtEpochMs - now) / (double)GameDays.DayMs);
                    return $"{one.entitlementId}:{one.status}:{(one.isPermanent ? "for ever" : $"{days}")}";
                }
            )
        );
    }
}
