/*
 * Plays the boards on which each draw takes one prize away, by way of the requests that a client
 * sends. An account first buys its stones in the shop, then asks for the board that is open and
 * draws from it. Which prize comes is not fixed, so the tests draw in loops until the special
 * prize or another wanted state appears. The idempotency key tells draws apart: a new one pays for
 * another prize, a used one only repeats the answer. Which board is open depends on the account's
 * clock, which two tests move.
 */
using Xunit;

public sealed class PrizeBoardsTests
{
    /// <summary>
    /// The name under which bag and answers count the stone; the shop request calls the same thing
    /// PickupCatalystStone.
    /// </summary>
    const string Stone = "pickup_catalyst_stone";

    /// <summary>Enough for all prizes of a board.</summary>
    const int Stones = 25;

    /// <summary>
    /// Each draw takes one prize away and costs more, until the one in the middle comes; then all lie there again.
    /// </summary>
    [Fact]
    public async Task A_board_is_drawn_prize_by_prize_until_the_middle_comes()
    {
        await using OneAccount account = await Rich(Stones);
        GachaDimensionBannerFb board = await BoardOf(account);
        // Places in the pool, in the order in which they were drawn. The server's list is compared
        // with it as a whole, so the order counts too.
        List<int> gone = [];
        int left = Stones;
        do
        {
            // The price depends on how many prizes are gone: the first draw costs costs[0], the
            // next costs[1]. The same number makes the key, which is unique because the loop ends
            // as soon as the count falls back to 0.
            left -= board.costs[gone.Count];
            GachaDimensionSummonDrawResponse drawn = await Draw(account, board.id, $"{gone.Count}");
            GachaDimensionSummonDrawResultItemFb prize = Assert.Single(drawn.items);
            Assert.Equal(
                (true, left, board.pool[prize.poolIndex].itemId),
                (drawn.ok, (int)drawn.remainingCurrency, prize.itemId)
            );
            Assert.DoesNotContain(prize.poolIndex, gone);
            // The special prize empties the list instead of joining it, so the draw that wins it
            // reports a totalDrawn of 0.
            gone = prize.poolIndex == board.specialPoolIndex ? [] : [.. gone, prize.poolIndex];
            Assert.Equal(gone.Count, drawn.totalDrawn);
            GachaDimensionSummonProgressResponse progress = await account.Ask<GachaDimensionSummonProgressResponse>(
                "gachaGetDimensionSummonProgress"
            );
            // Even after the special prize there must be one entry for the board, then with an
            // empty list.
            Assert.Equal(gone, progress.entries.Single().drawnIndices);
        } while (gone.Count > 0);
    }

    [Fact]
    public async Task Each_draw_tells_what_there_is_now_and_a_repeated_one_costs_nothing()
    {
        await using OneAccount account = await Rich(Stones);
        GachaDimensionBannerFb board = await BoardOf(account);
        GachaDimensionSummonDrawResultItemFb prize;
        int draws = 0;
        do
        {
            GachaDimensionSummonDrawResponse drawn = await Draw(account, board.id, $"{draws}"),
                again = await Draw(account, board.id, $"{draws}");
            draws++;
            prize = drawn.items[0];
            Assert.Equal((true, prize.poolIndex), (again.idempotent, again.items[0].poolIndex));
            // Each draw was sent twice, but its price may be missing only once.
            Assert.Equal(Stones - board.costs.Take(draws).Sum(), await Owned(account, Stone));
            Assert.Equal(1, drawn.authorityUpdates.version);
            // finalCount is a total and not a difference, so it must equal what the account holds
            // now, whether the thing was paid or won.
            foreach (string changed in (string[])[Stone, prize.itemId])
                Assert.Equal(
                    await Owned(account, changed),
                    drawn.authorityUpdates.counts.Find(one => one.itemId == changed).finalCount
                );
        } while (prize.poolIndex != board.specialPoolIndex);
    }

    [Fact]
    public async Task Who_cannot_pay_or_comes_too_late_draws_nothing()
    {
        await using OneAccount account = await Rich(0);
        GachaDimensionBannerFb board = await BoardOf(account);
        GachaDimensionSummonDrawResponse poor = await Draw(account, board.id, "first");
        Assert.Equal(
            (false, "ERR_NOT_ENOUGH_CURRENCY", Stone, 0L, 0, null),
            (poor.ok, poor.error, poor.currencyKey, poor.remainingCurrency, poor.totalDrawn, poor.authorityUpdates)
        );
        // The clock stands exactly at endUtc, so that second no longer belongs to the board.
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeSeconds(board.endUtc));
        GachaDimensionSummonDrawResponse late = await Draw(account, board.id, "second");
        // Here the remaining amount is -1 and not the 0 that the poor draw was told, although the
        // account still has no stones.
        Assert.Equal((false, "ERR_BANNER_NOT_ACTIVE", -1L), (late.ok, late.error, late.remainingCurrency));
        // The next board is open at the very moment when the old one closes.
        Assert.NotEqual(board.id, (await BoardOf(account)).id);
    }

    [Fact]
    public async Task A_draw_while_the_clock_is_ahead_leaves_the_board_of_today_as_it_was()
    {
        await using OneAccount account = await Rich(Stones);
        string today = (await BoardOf(account)).id;
        int draws = 0,
            gone;
        // If the special prize comes first, totalDrawn is 0 and the board looks untouched. Drawing
        // goes on until something is gone, or the comparison at the end would prove nothing.
        do gone = (await Draw(account, today, $"{draws++}")).totalDrawn;
        while (gone == 0);
        account.WaitDays(28);
        Assert.True((await Draw(account, (await BoardOf(account)).id, "ahead")).ok);
        account.WaitDays(-28);
        GachaDimensionSummonProgressResponse progress = await account.Ask<GachaDimensionSummonProgressResponse>(
            "gachaGetDimensionSummonProgress"
        );
        // The entry is looked up by its id. If it were missing, null would be compared with the
        // number, and the test would fail.
        Assert.Equal(gone, progress.entries.Find(board => board.bannerId == today)?.drawnIndices.Count);
    }

    /// <summary>
    /// Gives a new account exactly the gems that the wanted stones cost, then spends them in the
    /// shop, so the stones arrive as a player's would. The economy must be changed before the
    /// server starts with it. With 0 there are no gems either and nothing is bought.
    /// </summary>
    static async Task<OneAccount> Rich(int stones)
    {
        Content content = SteadyContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        ShopGood stone = economy.shop.Single(static good => good.item == ItemIDType.PickupCatalystStone);
        economy.newAccount["StarGem"] = stone.gems * stones;
        OneAccount account = await OneAccount.Start(content: content);
        if (stones > 0)
            Assert.True(
                (
                    await account.Ask<WalletBuyShopItemResponse>(
                        "walletBuyShopItemSecure",
                        new WalletBuyShopItemRequest
                        {
                            itemType = "PickupCatalystStone",
                            quantity = stones,
                            idempotencyKey = "stones",
                        }
                    )
                ).ok
            );
        return account;
    }

    /// <summary>
    /// Fails unless exactly one board is open, so callers may take it as the board of the moment.
    /// </summary>
    static async Task<GachaDimensionBannerFb> BoardOf(OneAccount account) =>
        Assert.Single(
            (
                await account.Ask<GachaDimensionSummonConfigResponse>(
                    "gachaGetDimensionSummonConfig",
                    new GachaDimensionSummonConfigRequest()
                )
            ).banners
        );

    static Task<GachaDimensionSummonDrawResponse> Draw(OneAccount account, string board, string key) =>
        account.Ask<GachaDimensionSummonDrawResponse>(
            "gameGachaDrawDimensionSummon",
            new GachaDimensionSummonDrawRequest { bannerId = board, idempotencyKey = key }
        );

    /// <summary>How much the account has of a thing, which lies in the bag, in the purse, or in neither.</summary>
    static async Task<int> Owned(OneAccount account, string what)
    {
        // The order is bag, purse, then the remaining state; the first place that knows the name
        // decides.
        if ((await account.Bag()).entries.Find(entry => entry.itemId == what) is { } thing)
            return thing.count;
        WalletBalancesResponse purse = await account.Ask<WalletBalancesResponse>("walletGetBalances");
        if (purse.entries.Find(entry => entry.currency == what) is { } money)
            return (int)money.amount;
        WalletPersistentStateResponse rest = await account.Ask<WalletPersistentStateResponse>(
            "walletGetPersistentState"
        );
        // The name is looked up as a public field. Without such a field the result is 0, but a
        // field that isn't an int would throw on the cast.
        return (int?)typeof(WalletPersistentStateResponse).GetField(what)?.GetValue(rest) ?? 0;
    }
}
