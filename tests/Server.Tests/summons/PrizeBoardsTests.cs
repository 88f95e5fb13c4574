using Xunit;

public sealed class PrizeBoardsTests
{
    const string Stone = "pickup_catalyst_stone";

    /// <summary>
    /// Each draw takes one prize away and costs more, until the one in the middle comes; then all lie there again.
    /// </summary>
    [Fact]
    public async Task A_board_is_drawn_prize_by_prize_until_the_middle_comes()
    {
        await using OneAccount account = await Rich(25);
        GachaDimensionBannerFb board = await BoardOf(account);
        List<int> gone = [];
        for (int left = 25; ; )
        {
            left -= board.costs[gone.Count];
            string key = $"{gone.Count}";
            GachaDimensionSummonDrawResponse drawn = await Draw(account, board.id, key),
                again = await Draw(account, board.id, key);
            GachaDimensionSummonDrawResultItemFb prize = Assert.Single(drawn.items);
            Assert.Equal(
                (true, left, board.pool[prize.poolIndex].itemId, false),
                (drawn.ok, (int)drawn.remainingCurrency, prize.itemId, gone.Contains(prize.poolIndex))
            );
            // Both the price and the prize are told with what there is now, and a repeated wish costs nothing.
            Assert.Equal(
                (1, left),
                (
                    drawn.authorityUpdates?.version,
                    drawn.authorityUpdates?.counts.Find(static one => one.itemId == Stone)?.finalCount
                )
            );
            Assert.Equal(
                await Owned(account, prize.itemId),
                drawn.authorityUpdates?.counts.Find(one => one.itemId == prize.itemId)?.finalCount
            );
            Assert.Equal(
                (true, prize.poolIndex, left),
                (again.idempotent, again.items[0].poolIndex, await Owned(account, Stone))
            );
            gone = prize.poolIndex == board.specialPoolIndex ? [] : [.. gone, prize.poolIndex];
            Assert.Equal(
                (gone.Count, string.Join(' ', gone)),
                (
                    drawn.totalDrawn,
                    string.Join(
                        ' ',
                        (await account.Ask<GachaDimensionSummonProgressResponse>("gachaGetDimensionSummonProgress"))
                            .entries.Single()
                            .drawnIndices
                    )
                )
            );
            if (gone.Count == 0)
                return;
        }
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
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeSeconds(board.endUtc));
        GachaDimensionSummonDrawResponse late = await Draw(account, board.id, "second");
        Assert.Equal((false, "ERR_BANNER_NOT_ACTIVE", -1L), (late.ok, late.error, late.remainingCurrency));
        Assert.NotEqual(board.id, (await BoardOf(account)).id);
    }

    static async Task<OneAccount> Rich(int stones)
    {
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = 100 * stones;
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

    static async Task<int> Owned(OneAccount account, string what) =>
        (await account.Bag()).entries?.Find(entry => entry.itemId == what)?.count
        ?? (int?)
            (await account.Ask<WalletBalancesResponse>("walletGetBalances"))
                .entries?.Find(entry => entry.currency == what)
                ?.amount
        ?? (int?)
            typeof(WalletPersistentStateResponse)
                .GetField(what)
                ?.GetValue(await account.Ask<WalletPersistentStateResponse>("walletGetPersistentState"))
        ?? 0;
}
