/*
 * Puts one device through several lives against one server and checks at the end that gems,
 * tickets and stones add up. Try lets the lives follow each other, and Live presses gifts and
 * purchases at random until the power goes, keeping count of what was shown as done and what was
 * left open. The last life has no cut: Settle gives open calls time to end, and Compare holds the
 * server's numbers against those counts. The counters are fields because they must outlast the
 * single life.
 */
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody takes the gifts of each day in Zeriz's shop and buys tickets and stones, on a line that loses, delays,
/// doubles and refuses, and the power goes at random moments. In the end each gift must have come once a day at most,
/// each thing must have cost its price, and the dots must say what the server says.
/// </summary>
sealed class ShopKills(int kills, int seed)
{
    /// <summary>
    /// Compare reckons with these amounts, so they must match what the shop charges and gives, or
    /// sound purchases are reported as wrong.
    /// </summary>
    const int Plenty = 10_000_000,
        Gift = 10,
        TicketPrice = 50,
        StonePrice = 100,
        LongestLife = 20,
        Kinds = 4;
    const string Stone = "PickupCatalystStone";

    readonly Findings _wrong = new();
    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    Device _device;
    /// <summary>
    /// By kind: 0 is the gift of the membership page, 1 that of the package page, 2 a ticket, 3 a
    /// purchase of two stones. Told are those that succeeded before the power went. Unsure are
    /// those still open at the end of a life, or whose success came when the power was already
    /// gone.
    /// </summary>
    int[] _told,
        _unsure,
        _pressed;
    /// <summary>
    /// Starts at 1 because the first day brings gifts too.
    /// </summary>
    int _days = 1,
        _bad;

    [Trial(
        "--shop-kills",
        "cuts the power while somebody takes gifts in the shop and buys tickets and stones over a bad line, and "
            + "compares what he has with what he has paid"
    )]
    public static int Run(int kills = 5, int seed = 1) => new ShopKills(kills, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        // Server and game hold their own copies of the economy, and both are changed so that they
        // agree. The gems are plenty so that purchases don't fail for want of them.
        foreach (
            Economy economy in (Economy[])
                [
                    content.Get<Economy>(Economy.ResourceName),
                    GameDriver.SharedContent.Get<Economy>(Economy.ResourceName),
                ]
        )
            (economy.newAccount["StarGem"], economy.accelerationTicketsADay) = (Plenty, 1000);
        using var server = new OwnServer(_wall, content);
        _device = new Device(_chance, _wall, server);
        _pressed = new int[Kinds];
        _told = new int[Kinds];
        _unsure = new int[Kinds];
        // One life more than there are kills: with 5 kills, lives 0 to 4 lose power and life 5
        // compares.
        for (int life = 0; life <= kills; life++)
        {
            // Half of the lives begin a day later, the first among them, so gifts can come again
            // while calls of the day before may still be open.
            if (_chance.Next(2) == 0)
            {
                _wall.Begin += TimeSpan.FromDays(1);
                _days++;
            }
            _device.Live("ground", life + 1, driver => Live(driver, life));
        }
        Trials.Tell(
            new
            {
                kills,
                days = _days,
                bad = _bad,
                pressed = _pressed,
                told = _told,
                unsure = _unsure,
                wrong = _wrong.Count,
            }
        );
        // There must also be more presses than kills, or a run in which hardly anything was bought
        // would pass without proving much.
        return _wrong.Count == 0 && _pressed.Sum() > kills ? 0 : 1;
    }

    void Live(GameDriver driver, int life)
    {
        _device.Enter();
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        ShopManager shop = driver.Find<ShopManager>();
        // Money, shop and tickets are read to the end before the shop opens and before the first
        // Disturb.
        _device.Finish(
            Task.WhenAll(
                driver.Find<UserCurrencyManager>().InitializeCurrency(),
                shop.Initialize(),
                shop.Tickets.Read()
            )
        );
        PopupCanvasManager.Instance.OpenShop();
        driver.Run(0.5f);
        ShopUI screen = Popups.Get<ShopUI>();
        (Button Page, CounterGift Gift)[] gifts =
        [
            .. ((Button[])[screen.membershipTabButton, screen.packageTabButton]).Select(page => (page, Turn(page))),
        ];
        // Must return before CutAt, since settling and comparing need the power to stay.
        if (life == kills)
        {
            Settle(driver);
            Compare(driver, screen);
            return;
        }
        _device.CutAt(_chance.Next(1, 80));
        Task<bool>? press = null;
        int kind = 0;
        // One press at a time, and when none is open a new one starts with one chance in four. The
        // last result is counted before kind is thrown again, because it belongs to the old kind.
        _device.Use(LongestLife, () =>
        {
            if (press is { IsCompleted: false } || _chance.Next(4) > 0)
                return;
            if (press is { IsCompletedSuccessfully: true, Result: true })
                _told[kind]++;
            Disturb(driver.Server);
            kind = _chance.Next(Kinds);
            press = kind switch
            {
                < 2 => Take(driver.Game, gifts[kind].Page, gifts[kind].Gift),
                2 => shop.Tickets.Buy(1),
                _ => shop.PurchaseShopItemAsync(Stone, 2),
            };
            // A result of false that is there at once means that nothing was asked of the server,
            // as when Take finds no gift. Such a press doesn't count.
            if (press is not { IsCompletedSuccessfully: true, Result: false })
                _pressed[kind]++;
        });
        // Without power he doesn't see it any more.
        if (press is { IsCompletedSuccessfully: true, Result: true })
            (_device.HasPower ? _told : _unsure)[kind]++;
        else if (press is { IsCompleted: false })
            _unsure[kind]++;

        // The page is turned first and given time, because the search takes the first gift it
        // finds below the whole screen.
        CounterGift Turn(Button page)
        {
            page.Press();
            driver.Run(0.3f);
            return screen.Object.GetInChildren<CounterGift>();
        }
    }

    /// <summary>Until nothing waits for the server any more.</summary>
    void Settle(GameDriver driver)
    {
        const int Minutes = 12;
        // The wall clock jumps a minute in each round while the game runs two seconds, so twelve
        // minutes of waiting pass in 24 seconds of play.
        for (int minute = 0; minute < Minutes; minute++)
        {
            driver.FinishSaving();
            _wall.Begin += TimeSpan.FromMinutes(1);
            driver.Run(2);
        }
        _wrong.Expect(Device.HasToldAll, "something still waits for the server");
    }

    void Disturb(SteppedLine line)
    {
        BadLine.Trouble(line, _chance, lost: 3, cut: 10);
        // A line that is merely slow doesn't count as bad. The number is printed and not judged.
        if (line.IsDouble || line.IsCut || line.LostAnswers + line.LostRequests > 0)
            _bad++;
    }

    void Compare(GameDriver driver, ShopUI screen)
    {
        // The device fetches its balances first, since its own count is compared with the server's
        // further down.
        driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
        int gems = _device.Balance("StarGem");
        List<InventoryEntry> bag = driver
            .Ask(ct => FirebaseHttpClient.Instance.GetAsync<InventoryResponse>("inventoryGetInventory", ct))
            .entries;
        (int tickets, int stones) = (Count("acceleration_ticket"), Count("pickup_catalyst_stone"));
        // Each gift has brought a ticket too.
        int given = (gems - Plenty + TicketPrice * tickets + StonePrice * stones) / (Gift + TicketPrice);
        // The number of gifts is worked out from the gems. Two gifts, three paid tickets and four
        // stones leave Plenty + 20 - 150 - 400, which is 530 less, and five tickets in the bag:
        // (-530 + 250 + 400) / 60 = 2. Had one ticket been charged twice, the division would leave
        // a rest and this sum wouldn't match.
        _wrong.Expect(
            gems == Plenty + Gift * given - TicketPrice * (tickets - given) - StonePrice * stones,
            $"{Plenty - gems} gems are gone, for {tickets} tickets and {stones} stones"
        );
        // Two pages give one gift a day each, and two more are let through: _days counts the jumps
        // made in Try, not a midnight that passes while the clock runs on.
        _wrong.Expect(
            given >= _told[0] + _told[1] && given <= 2 * _days + 2,
            $"{given} gifts in {_days} days, and {_told[0] + _told[1]} were shown"
        );
        // What was told must be there, and what was unsure may be. With 4 told and 1 unsure, 4 to
        // 6 paid tickets pass, as one more is allowed.
        _wrong.Expect(
            tickets - given >= _told[2] && tickets - given <= _told[2] + _unsure[2] + 1,
            $"{tickets - given} tickets are paid, {_told[2]} were told, and {_unsure[2]} more may have been"
        );
        _wrong.Expect(
            stones / 2 >= _told[3] && stones / 2 <= _told[3] + _unsure[3] + 1,
            $"{stones / 2} purchases are paid, {_told[3]} were told, and {_unsure[3]} more may have been"
        );
        _wrong.Expect(
            (
                ItemManager.Instance.GetItemCount(ItemIDType.StarGem),
                ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket),
                ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone)
            ) == (gems, tickets, stones),
            "device and server count differently"
        );
        bool hasGems = driver.Ask(FirebaseMembershipBackendClient.Instance.GetDailyStarGemStatusAsync).canClaim;
        bool hasSupply = driver
            .Ask(FirebaseSweepTicketEconomyBackendClient.Instance.GetStatusAsync)
            .packageDailyCanClaim;
        _wrong.Expect(
            (Dot(screen.membershipTabButton), Dot(screen.packageTabButton)) == (hasGems, hasSupply),
            "a dot is wrong"
        );

        // The bag may have no entry for a thing he doesn't own, which counts as 0.
        int Count(string item) => bag.Find(entry => entry.itemId == item)?.count ?? 0;
        static bool Dot(Button page) => page.Object.Get<ShopDoor>().pin.Object.IsOn;
    }

    /// <returns>False when it wasn't there to take, or lies there again.</returns>
    static async Task<bool> Take(Game game, Button page, CounterGift gift)
    {
        page.Press();
        if (!gift.claim.Object.IsOn || !gift.claim.isPressable)
            return false;
        gift.claim.Press();
        // The button goes off as soon as the gift is taken, so one that is still on took nothing.
        if (gift.claim.Object.IsOn)
            return false;
        // What was taken in the moment in which the power goes lies there again.
        await Task.Delay(TimeSpan.FromSeconds(1), game.Clock);
        return true;
    }
}
