/*
 * Drives the shop's exchange through a OneAccount that each test starts for itself, so no state
 * passes between tests. Where fragments are the price, FindFragments fills the purse first; then
 * Exchange is called and its answer compared with balances read back from the server. Moving the
 * account's clock brings in the day's limit and the end of an event. Prices and limits are written
 * out here, so a changed offer has to be changed here too.
 */
using Xunit;

public sealed class ExchangeTests
{
    const string StoneOffer = "universal_crystal_stone";

    /// <summary>What a stone costs there, in fragments.</summary>
    const int StonePrice = 10;

    [Fact]
    public async Task An_exchange_costs_what_it_says()
    {
        // 200 fragments pay for five stones and a ticket: 200 - 5 * 10 - 25 leaves 125.
        const int Found = 200,
            TicketPrice = 25;
        await using OneAccount account = await OneAccount.Start();
        // A new account has no fragments yet, and this refused try uses up none of the five stones
        // bought below.
        Assert.Equal("ERR_INSUFFICIENT_CURRENCY", (await account.Exchange(StoneOffer, 1)).error);
        await FindFragments(account, Found);
        Assert.True((await account.Exchange(StoneOffer, 5)).ok);
        Assert.True((await account.Exchange("universal_equipment_ticket", 1)).ok);
        Assert.Equal(10 + 5, await account.Balance("CrystalStone"));
        Assert.Equal("equipment_ticket_normal", Assert.Single((await account.Bag()).entries).itemId);
        Assert.Equal(Found - 5 * StonePrice - TicketPrice, await Fragments(account));
    }

    [Fact]
    public async Task An_exchange_ends_for_the_day_and_costs_nothing_when_it_is_repeated()
    {
        await using OneAccount account = await OneAccount.Start();
        await FindFragments(account, 200);
        ShopExecuteExchangeResponseFb three = await account.Exchange(StoneOffer, 3, "a");
        Assert.Equal(
            (true, 3, 5, 2),
            (three.ok, three.purchasedCount, three.maxPurchasePerUser, three.remainingPurchaseCount)
        );
        // Three are bought already, so three more would make six where five are allowed: the whole
        // wish is refused, not cut down to two.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Exchange(StoneOffer, 3)).error);
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Exchange(StoneOffer, -1)).error);
        Assert.Equal("ERR_EXCHANGE_UNKNOWN", (await account.Exchange("x", 1)).error);
        Assert.True((await account.Exchange(StoneOffer, 2)).ok);
        // The repeated exchange tells of all that was bought today.
        ShopExecuteExchangeResponseFb again = await account.Exchange(StoneOffer, 3, "a");
        // Three and two make five, while the first answer to key "a" said three.
        Assert.Equal((true, 5, 0), (again.idempotent, again.purchasedCount, again.remainingPurchaseCount));
        Assert.Equal(10 + 5, await account.Balance("CrystalStone"));
        Assert.Equal(200 - 5 * StonePrice, await Fragments(account));
        account.WaitDays(1);
        Assert.Equal(5, (await FragmentsPage(account)).rewardItems[0].remainingPurchaseCount);
    }

    [Fact]
    public async Task Exchanges_that_were_made_yesterday_without_a_line_leave_todays()
    {
        await using OneAccount account = await OneAccount.Start();
        await FindFragments(account, 200);
        account.WaitDays(1);
        // Dated 86,400 seconds back, the first five fill yesterday's limit and the second five are
        // refused, though 150 fragments are left to pay for them.
        for (int tries = 0; tries < 2; tries++)
            Assert.Equal(tries == 0, (await account.Exchange(StoneOffer, 5, secondsAgo: 24 * 3600)).ok);
        Assert.True((await account.Exchange(StoneOffer, 5)).ok);
    }

    /// <summary>The game stops him at the end, but his last wish may still be on its way.</summary>
    [Fact]
    public async Task An_exchange_in_the_last_second_of_an_event_counts()
    {
        const string Ticket = "moon_acceleration_ticket";
        await using OneAccount account = await OneAccount.StartWith(
            new Gift { item = ItemIDType.MoonEnergy, count = 1000 }
        );
        Round round = OneAccount.Content.Get<ExchangePage>("moon").round;
        long end = round.At(account.Clock.GetUtcNow().ToUnixTimeMilliseconds()).Until;
        // Two seconds past the end still count; two minutes later, at 122 seconds, the page is
        // closed.
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(end).AddSeconds(2));
        Assert.Equal("", (await account.Exchange(Ticket, 1)).error);
        account.WaitMinutes(2);
        Assert.Equal("ERR_EXCHANGE_CLOSED", (await account.Exchange(Ticket, 1)).error);
    }

    [Fact]
    public async Task A_page_of_the_exchange_shows_each_offer_with_its_price()
    {
        await using OneAccount account = await OneAccount.Start();
        ShopExchangeShopPageFb page = await FragmentsPage(account);
        Assert.Equal(OneAccount.Content.Get<ExchangePage>(page.pageId).offers.Count, page.costItems.Count);
        // Prices and rewards lie in two lists, and index 0 of both is the stone offer.
        Assert.Equal(("universalFragment", StonePrice), (page.costItems[0].itemKey, page.costItems[0].amount));
        Assert.Equal("CrystalStone", page.rewardItems[0].itemKey);
    }

    /// <summary>Finds them in a run: what lies on its floors is enough for these tests.</summary>
    static async Task FindFragments(OneAccount account, int count)
    {
        // The run is entered and a minute passes before the find is reported. The assertion stops
        // a test here if the find is refused, before it shows up as a wrong balance.
        await account.Enter(0);
        account.WaitMinutes(1);
        Assert.True((await account.Collect("universalFragment", count)).ok);
    }

    static async Task<int> Fragments(OneAccount account) =>
        (await account.Ask<WalletPersistentStateResponse>("walletGetPersistentState")).universalFragment;

    static async Task<ShopExchangeShopPageFb> FragmentsPage(OneAccount account) =>
        (
            await account.Ask<ShopExchangeShopConfigResponse>(
                "gameShopGetExchangeShopConfig",
                new ShopExchangeShopConfigRequest()
            )
        ).pages.Single(static page => page.pageId == "universal-fragments");
}
