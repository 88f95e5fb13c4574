/*
 * Buys random offers in the exchange shop while the line fails and the power is cut, then checks
 * the purse against the purchase counts that the server reports. Prepare makes balances and daily
 * limits large and keeps the pages whose prices Compare needs later. Begin loads balances and
 * offers, Play presses and counts, and Compare waits until the server knows everything before it
 * reads a number. The counters _told and _pressed are not reset between lives, so Compare sets
 * them against totals of the whole run.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A player exchanges whatever he can over a bad line, and the power fails at random moments. In the end device and
/// server must count the same, each exchange must have been paid once, and nothing may stay reserved.
/// </summary>
sealed class ExchangeKills(int kills, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Plenty is the starting balance of both currencies, and Compare subtracts from it to learn
    /// what was paid. MoreADay multiplies the daily limits: an offer with 2 a day can be taken 60
    /// times.
    /// </summary>
    const int Plenty = 100_000,
        MoreADay = 30,
        LongestLifeSeconds = 12;
    const string Function = "gameShopExecuteExchange";

    List<ExchangePage> _pages;
    /// <summary>
    /// _told counts exchanges whose success reached the player, which makes it a lower bound for
    /// what the server has made. _pressed counts attempts, whatever became of them.
    /// </summary>
    int _told,
        _pressed;

    [Trial(
        "--exchange-kills",
        "cuts the power while a player exchanges things over a bad line, and compares limits and balances of "
            + "device and server"
    )]
    public static int Run(int kills = 5, int seed = 1) => new ExchangeKills(kills, seed).Try();

    protected override object Figures => new { pressed = _pressed, told = _told };

    protected override void Prepare(Content content)
    {
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.newAccount["universalFragment"] = Plenty;
        economy.newAccount["eventCoin"] = Plenty;
        // Compare prices the purchases from this list, so it must hold each page on which the
        // player can buy.
        _pages = [.. content.All<ExchangePage>().Where(static page => page.isReady)];
        foreach (ExchangeOffer offer in _pages.SelectMany(static page => page.offers))
            offer.aDay *= MoreADay;
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        Task begun = driver.Find<UserCurrencyManager>().InitializeCurrency();
        Task<bool> read = driver.Find<ShopManager>().RefreshExchangeShopConfigAsync(forceRefresh: true);
        // Both tasks run side by side, and Play needs the second one, because Exchange picks from
        // the pages that it loads.
        Device.Until(() => begun.IsCompleted && read.IsCompleted);
    }

    protected override void Play(GameDriver driver)
    {
        ShopManager shop = driver.Find<ShopManager>();
        Device.CutAt(Chance.Next(1, 120));
        Task<bool>? press = null;
        Device.Use(LongestLifeSeconds, () =>
        {
            // One exchange runs at a time. When none is running, a step starts one with a chance
            // of 1 in 40; a press that failed counts as completed too and doesn't block the next.
            if (press is null or { IsCompleted: true } && Chance.Next(40) == 0)
            {
                // A success is counted when the next press begins, so the last one of a life may
                // stay uncounted. Compare allows for that by asking for at least _told.
                if (press is { IsCompletedSuccessfully: true, Result: true })
                    _told++;
                BadLine.Trouble(driver.Server, Chance, lost: 3, cut: 6, Function);
                press = Exchange(shop);
            }
            // The refresh isn't awaited and may overlap an exchange, so that fresh limits from the
            // server meet one that is still pending.
            if (Chance.Next(200) == 0)
                shop.RefreshExchangeShopConfigAsync(forceRefresh: true).Watch("a look");
        });
    }

    protected override void Compare(GameDriver driver)
    {
        Device.Until(static () => ServerView.KnowsAll);
        Device.Step(30 * Clock.StepsPerSecond);
        // Too few presses would make the comparison prove little: 5 kills need at least 10
        // presses.
        Wrong.Expect(_pressed >= 2 * Kills, $"he has pressed only {_pressed} times");
        ShopManager shop = driver.Find<ShopManager>();
        WalletPersistentStateResponse purse = driver.Ask(ct =>
            FirebaseHttpClient.Instance.GetAsync<WalletPersistentStateResponse>("walletGetPersistentState", ct)
        );
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        Wrong.Expect(
            (own.universalFragment, own.eventCoin) == (purse.universalFragment, purse.eventCoin),
            $"the device has {own.universalFragment} fragments and {own.eventCoin} shells, and the server "
                + $"{purse.universalFragment} and {purse.eventCoin}"
        );
        // Purchases by offer as the server counts them. The sums below read it with
        // GetValueOrDefault, so an offer that the server doesn't list counts as zero.
        Dictionary<string, int> made = [];
        foreach (
            ShopExchangeShopItemFb told in driver
                .Ask(ct => BackendClients.Shop.GetExchangeShopConfigAsync(forceRefresh: true, ct))
                .pages.SelectMany(static page => page.costItems)
        )
        {
            made[told.exchangeId] = told.purchasedCount;
            // An offer that is unknown here gives null and not 0, so it can't pass for one that is
            // sold out.
            int? left = shop.Exchange.Find(told.exchangeId)?.Cost.Left;
            Wrong.Expect(
                left == told.remainingPurchaseCount,
                $"{left} of {told.exchangeId} are left here, and {told.remainingPurchaseCount} on the server"
            );
        }
        // Some offers give fragments back, so these are added again. If 150 fragments were paid
        // and 40 won, the purse must hold 100,000 - 150 + 40 = 99,890. For shells no offer's gift
        // is added.
        int fragments = Spent(ItemIDType.UniversalFragment),
            shells = Spent(ItemIDType.EventCoin),
            bought = _pages
                .SelectMany(static page => page.offers)
                .Where(static offer => offer.gift.item == ItemIDType.UniversalFragment)
                .Sum(offer => offer.gift.count * made.GetValueOrDefault(offer.id));
        Wrong.Expect(
            (purse.universalFragment, purse.eventCoin) == (Plenty - fragments + bought, Plenty - shells),
            $"{fragments} fragments and {shells} shells should be paid, and "
                + $"{Plenty + bought - purse.universalFragment} and {Plenty - purse.eventCoin} are"
        );
        // The server may have made more than the player was told, because an answer can be lost
        // after the exchange is done. Fewer would mean that a confirmed exchange has vanished.
        Wrong.Expect(
            made.Values.Sum() >= _told,
            $"{_told} exchanges were kept, and the server has made {made.Values.Sum()}"
        );
        foreach (ItemIDType item in Enum.GetValues<ItemIDType>())
            Wrong.Expect(
                (
                    ExchangePendingOverlay.GetPendingCostReservation(item),
                    ExchangePendingOverlay.GetPendingRewardGrant(item)
                ) == (0, 0),
                $"some {item} are still set aside"
            );

        // Multiplies the price of each offer that is paid with this currency by the times it was
        // made: a price of 50 made 3 times gives 150.
        int Spent(ItemIDType coin) =>
            _pages
                .Where(page => page.paidWith == coin)
                .SelectMany(static page => page.offers)
                .Sum(offer => offer.price * made.GetValueOrDefault(offer.id));
    }

    /// <summary>Takes a random offer, up to three times at once.</summary>
    Task<bool> Exchange(ShopManager shop)
    {
        (ExchangeShopItemData Cost, ExchangeShopItemData Reward)[] offers =
        [
            .. shop.ExchangeShopPages.Where(static page => page.IsOpen).SelectMany(static page => page.Offers),
        ];
        (ExchangeShopItemData cost, ExchangeShopItemData reward) = offers[Chance.Next(offers.Length)];
        _pressed++;
        return shop.ExecuteExchangeAsync(cost, reward, Chance.Next(1, 4));
    }
}
