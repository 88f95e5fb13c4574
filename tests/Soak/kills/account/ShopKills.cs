/*
 * Plays a shop customer through several power cuts and then checks the books. Prepare fixes the
 * starting gems, Begin opens the shop and finds the two gifts, and Play presses one thing after
 * the other and notes in _answers what the player was told and what stayed open. Compare works
 * back from the final gems, tickets and stones to the number of gifts and purchases, which must
 * lie between what was told and the most that may have gone through. _answers and _days belong to
 * the whole run and not to one game, so they keep counting over the restarts.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A player takes the daily gifts in Zeriz's shop and buys tickets and stones over a bad line, and the power fails at
/// random moments. In the end each gift must have come once a day at most, everything must have cost its price, and the
/// red dots must agree with the server.
/// </summary>
sealed class ShopKills(int kills, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Compare subtracts Plenty from the final balance, so it must be the very amount that Prepare
    /// gives to a new account.
    /// </summary>
    const int Plenty = 10_000_000,
        StonesAtOnce = 2,
        LongestLifeSeconds = 20;
    const string Stone = "PickupCatalystStone";

    /// <summary>
    /// Has an entry for each Wish, so Play can draw a wish by Count and look it up without a check.
    /// </summary>
    readonly Dictionary<Wish, Answers> _answers = Enum.GetValues<Wish>()
        .ToDictionary(static wish => wish, static _ => new Answers());
    CounterGift _gems,
        _supply;
    /// <summary>
    /// Starts at 1 because gifts can already be taken on the first day; Compare allows two gifts
    /// for each day counted here.
    /// </summary>
    int _days = 1,
        _bad;

    [Trial(
        "--shop-kills",
        "cuts the power while a player takes gifts in the shop and buys tickets and stones over a bad line, "
            + "and compares what he has with what he has paid"
    )]
    public static int Run(int kills = 5, int seed = 1) => new ShopKills(kills, seed).Try();

    protected override object Figures =>
        new
        {
            days = _days,
            bad = _bad,
            answers = _answers,
        };

    protected override void Prepare(Content content)
    {
        foreach (Economy economy in EconomiesOf(content))
        {
            // Changes each economy in the content, so the starting balance is the same whichever
            // of them is used.
            economy.newAccount["StarGem"] = Plenty;
            economy.accelerationTicketsADay = 1000;
        }
    }

    protected override void BetweenLives()
    {
        // Goes on to the next day in about half of the cases, so some games meet gifts that were
        // already taken that day and others meet new ones.
        if (Chance.Next(2) > 0)
            return;
        Wall.Begin += TimeSpan.FromDays(1);
        _days++;
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        ShopManager shop = driver.Find<ShopManager>();
        Device.Finish(
            Task.WhenAll(
                driver.Find<UserCurrencyManager>().InitializeCurrency(),
                shop.Initialize(),
                shop.Tickets.Read()
            )
        );
        PopupCanvasManager.Instance.OpenShop();
        driver.Run(0.5f);
        ShopUI screen = Popups.Get<ShopUI>();
        // Both gifts are looked up anew in each game, because they belong to the screen that was
        // opened just now.
        _gems = GiftOn(screen.membershipTabButton);
        _supply = GiftOn(screen.packageTabButton);

        CounterGift GiftOn(Button page)
        {
            // The page has to be opened and given a moment to appear before its gift is searched
            // for.
            page.Press();
            driver.Run(0.3f);
            return screen.Object.GetInChildren<CounterGift>();
        }
    }

    /// <summary>
    /// Takes or buys one thing after the other until the power fails, and counts what the player is told.
    /// </summary>
    protected override void Play(GameDriver driver)
    {
        // The upper bound is exclusive, so the power fails at a call from 1 to 29.
        Device.CutAt(Chance.Next(1, 30));
        Task<bool>? pressed = null;
        Wish wish = Wish.Gems;
        Device.Use(LongestLifeSeconds, () =>
        {
            // Only one press is open at a time, so an unclear outcome belongs to a single wish.
            // When none is open, the player still waits three times out of four, which spreads the
            // presses over time.
            if (pressed is { IsCompleted: false } || Chance.Next(4) > 0)
                return;
            // The last press is counted here, before wish and pressed are overwritten; later
            // nobody could tell what it was for. A press that failed or returned false adds
            // nothing to Told.
            if (pressed is { IsCompletedSuccessfully: true, Result: true })
                _answers[wish].Told++;
            // Comes before the press, so that its requests already meet the troubled line.
            Disturb(driver.Server);
            wish = (Wish)Chance.Next(_answers.Count);
            pressed = Press(driver, wish);
            // Where nothing could be taken or bought, the press doesn't count.
            if (pressed is not { IsCompletedSuccessfully: true, Result: false })
                _answers[wish].Pressed++;
        });
        // The last press has no successor that would count it, so it is booked here. One that is
        // still open may or may not have reached the server and goes to Unsure, which keeps
        // ExpectPaid from demanding an exact number.
        if (pressed is { IsCompletedSuccessfully: true, Result: true })
            _answers[wish].End(Device.HasPower);
        else if (pressed is { IsCompleted: false })
            _answers[wish].Unsure++;
    }

    protected override void Compare(GameDriver driver)
    {
        int pressed = _answers.Values.Sum(static one => one.Pressed);
        // Guards against a run that passes because hardly anything was pressed: with 5 kills at
        // least 2 presses are needed.
        Wrong.Expect(pressed >= Kills / 2, $"he has pressed only {pressed} times");
        Settle(driver);
        ShopUI screen = Popups.Get<ShopUI>();
        // Brings the device's own balances up to date, since they are compared with the server's
        // further down.
        driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
        int gems = Device.Balance("StarGem");
        int tickets = Device.InBag("acceleration_ticket"),
            stones = Device.InBag("pickup_catalyst_stone");
        Economy prices = driver.Content.Get<Economy>(Economy.ResourceName);
        int ofTicket = prices.accelerationTicketPrice,
            ofStone = prices.shop.First(static good => good.item == ItemIDType.PickupCatalystStone).gems,
            ofGift = prices.dailyStarGems;
        // Each gift also contains a ticket.
        int given = (gems - Plenty + ofTicket * tickets + ofStone * stones) / (ofGift + ofTicket);
        // The line above solves the balance for the number of gifts. Say a gift brings 50 gems, a
        // ticket costs 100 and a stone 20: after 2 gifts, 3 bought tickets and 4 stones he has 5
        // tickets and 280 gems less, and (-280 + 500 + 80) / 150 gives 2. The division drops a
        // remainder, but then this check fails, because it calculates the gems again from the
        // result.
        Wrong.Expect(
            gems == Plenty + ofGift * given - ofTicket * (tickets - given) - ofStone * stones,
            $"{Plenty - gems} gems are gone, for {tickets} tickets and {stones} stones"
        );
        int shown = _answers[Wish.Gems].Told + _answers[Wish.Supply].Told;
        // The balances only show the sum of both kinds of gifts, so they are checked together and
        // not through ExpectPaid.
        Wrong.Expect(given >= shown && given <= 2 * _days, $"{given} gifts in {_days} days, and {shown} were shown");
        // Tickets that came with gifts weren't bought, so they are taken off first.
        ExpectPaid(Wish.Ticket, tickets - given);
        // Counts purchases and not stones: 6 stones are 3 purchases.
        ExpectPaid(Wish.Stones, stones / StonesAtOnce);
        (int Gems, int Tickets, int Stones) here =
                (
                    ItemManager.Instance.GetItemCount(ItemIDType.StarGem),
                    ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket),
                    ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone)
                ),
            there = (gems, tickets, stones);
        Wrong.Expect(here == there, $"the device counts {here}, and the server {there}");
        bool hasGems = driver.Ask(BackendClients.Membership.GetDailyStarGemStatusAsync).canClaim;
        bool hasSupply = driver.Ask(BackendClients.SweepTicket.GetStatusAsync).packageDailyCanClaim;
        (bool Gems, bool Supply) dots = (Dot(screen.membershipTabButton), Dot(screen.packageTabButton));
        // Each dot must be on exactly when the server would still give that day's gift, so a dot
        // that stays on too long is wrong as well.
        Wrong.Expect(dots == (hasGems, hasSupply), $"the dots say {dots}, and the server {(hasGems, hasSupply)}");

        static bool Dot(Button page) => page.Object.Get<ShopDoor>().pin.Object.IsOn;
    }

    Task<bool> Press(GameDriver driver, Wish wish)
    {
        ShopManager shop = driver.Find<ShopManager>();
        ShopUI screen = Popups.Get<ShopUI>();
        return wish switch
        {
            Wish.Gems => Take(driver.Game, screen.membershipTabButton, _gems),
            Wish.Supply => Take(driver.Game, screen.packageTabButton, _supply),
            Wish.Ticket => shop.Tickets.Buy(1),
            _ => shop.PurchaseShopItemAsync(Stone, StonesAtOnce),
        };
    }

    /// <summary>Waits until nothing is left to tell the server.</summary>
    void Settle(GameDriver driver)
    {
        const int Minutes = 12;
        // Moves the wall clock on by a minute in each round, so that work which waits for a later
        // time gets its turn, and runs the game so that it can do it.
        for (int minute = 0; minute < Minutes; minute++)
        {
            driver.FinishSaving();
            Wall.Begin += TimeSpan.FromMinutes(1);
            driver.Run(2);
        }
        Wrong.Expect(ServerView.KnowsAll, "something still waits for the server");
    }

    void Disturb(SteppedLine line)
    {
        BadLine.Trouble(line, Chance, lost: 3, cut: 10);
        if (line.IsDouble || line.IsCut || line.LostAnswers + line.LostRequests > 0)
            _bad++;
    }

    /// <summary>
    /// Less than Told means that he was promised something he didn't get; more than Most means that
    /// he paid for something he never asked for.
    /// </summary>
    void ExpectPaid(Wish wish, int paid) =>
        Wrong.Expect(
            paid >= _answers[wish].Told && paid <= _answers[wish].Most,
            $"{wish}: {_answers[wish].Told} were told, {_answers[wish].Unsure} more may have been, and {paid} are paid"
        );

    /// <returns>False when the gift couldn't be taken, or is offered again.</returns>
    static async Task<bool> Take(Game game, Button page, CounterGift gift)
    {
        page.Press();
        // Returns before the first await, so the task is already complete when Play looks at it,
        // and the press isn't counted.
        if (!gift.claim.Object.IsOn || !gift.claim.isPressable)
            return false;
        gift.claim.Press();
        if (gift.claim.Object.IsOn)
            return false;
        // If the power fails right now, the gift will be offered again, so he waits a moment before it counts.
        await Task.Delay(TimeSpan.FromSeconds(1), game.Clock);
        return true;
    }

    /// <summary>Two gifts of each day, and two things that are for sale.</summary>
    enum Wish
    {
        Gems,
        Supply,
        Ticket,
        Stones,
    }
}
