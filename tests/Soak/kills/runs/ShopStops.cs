/*
 * Takes one shop after another through one to four visits with a power cut, and then through a
 * last visit without one. The visits to a shop share a disk, which is restarted after each cut,
 * and a Ledger. Visit runs the game on a Plug over that disk, while Shop picks the next action
 * from what is open on the screen. At each step until the cut, the Ledger works out from prices
 * and sold flags what the hero must have, so a visit also judges what the one before it left on
 * the disk. Try gathers the first problem of each visit.
 */
using System.Diagnostics;
using Engine;

/// <summary>
/// A hero buys in a shop of a run while the power fails at random moments. Afterwards the shop must have the same goods
/// and prices, and gold, keys, pickaxes and blessings together must be worth the same: nothing is lost, and nothing
/// comes twice.
/// </summary>
sealed class ShopStops(int stops)
{
    const int Gold = 100,
        MostStops = 4,
        StepsToOpen = 12;
    /// <summary>
    /// The length of a visit on the game's clock, and also the upper bound for the moment of the
    /// cut.
    /// </summary>
    const float VisitSeconds = 6;

    readonly List<double> _openingMilliseconds = [];
    /// <summary>
    /// These count what was done in the game, and a power cut that undoes it takes nothing back
    /// from them.
    /// </summary>
    int _bought,
        _blessings,
        _rerolls,
        _shops;

    [Trial(
        "--shop-stops",
        "cuts the power while a hero buys, and checks that goods, gold and blessings are as in an undisturbed shop"
    )]
    public static int Run(int stops = 3) => new ShopStops(stops).Try();

    int Try()
    {
        // The fixed seed repeats the same draws in each run, so a problem can be looked for again.
        var chance = new Random(42);
        int made = 0;
        var wrong = new Findings();
        for (; made < stops; _shops++)
        {
            var disk = new ForgetfulFiles();
            bool isNew = true;
            var ledger = new Ledger();
            // The draw gives 1 to 4 cuts, but the total may end a shop's series early: with stops
            // = 3 and draws of 2 and 4, the first shop gets two cuts and the second only one.
            for (int stop = chance.Next(1, MostStops + 1); stop > 0 && made < stops; stop--, made++)
            {
                if (Visit(ledger, disk, isNew, chance, chance.NextSingle() * VisitSeconds) is { } problem)
                    wrong.Add($"shop {_shops}: {problem}");
                disk.Restart(chance);
                // If no save outlived the cut, the next visit must fill the purse again as for a
                // new run.
                isNew = !disk.Has(SaveLoadDataManager.FileName);
            }
            if (Visit(ledger, disk, isNew, chance, VisitSeconds, isLast: true) is { } left)
                wrong.Add($"shop {_shops}: {left}");
        }
        _openingMilliseconds.Sort();
        return wrong.Tell(
            new
            {
                stops = made,
                shops = _shops,
                bought = _bought,
                blessings = _blessings,
                rerolls = _rerolls,
                openingMilliseconds = new
                {
                    median = Sorted.At(_openingMilliseconds, 0.5),
                    most = Sorted.At(_openingMilliseconds, 1),
                },
            }
        );
    }

    /// <param name="seconds">When the power fails, except in the last visit.</param>
    /// <returns>What is wrong, or null.</returns>
    string? Visit(Ledger ledger, ForgetfulFiles disk, bool isNew, Random chance, float seconds, bool isLast = false)
    {
        var plug = new Plug(disk);
        using var room = new RunRoom(plug, isNew, RoomType.Shop, run: $"run {_shops}");
        if (isNew)
        {
            room.Save.Runtime.inventory.gold = Gold;
            room.Save.Runtime.inventory.keys = 0;
            room.Save.Runtime.inventory.pickaxes = 0;
        }
        room.Place<Npc_Zeriz>("zeriz", 4, 2);
        // The starting purse must be on the disk before the first cut, since a later visit that
        // finds a save doesn't set it.
        if (isNew)
            room.Driver.FinishSaving();
        // Must come before the check: a refill lost in the cut may come again under the same
        // number with other goods, which Check would report as a change.
        ledger.Rewind(room);
        string? problem = ledger.Check(room);
        room.Enter();
        Game game = room.Driver.Game;
        double begun = game.Clock.RealTime;
        // The disk stops while the game plays on and doesn't notice it.
        game.StepBegins += () =>
        {
            // Checking comes before the plug is pulled, so the ledger has seen the outcome of each
            // step whose writes could still reach the disk. After the cut the game runs ahead of
            // the disk, and its state no longer counts.
            if (!plug.IsPulled)
                problem ??= ledger.Check(room);
            plug.IsPulled |= !isLast && game.Clock.RealTime > begun + seconds;
        };
        while (game.Clock.RealTime < begun + VisitSeconds)
            Shop(room, chance, isLast);
        // Check accepts a blessing that is paid for but not yet on the board, so only here, after
        // a whole visit without new purchases, does a missing one count as lost.
        if (problem is null && isLast && room.Record.zerizShops.Exists(shop => IsAnyOwed(room, shop)))
            return "a blessing was paid for and never came";
        return problem;
    }

    /// <summary>
    /// Does what is next: puts a bought blessing on the board, goes to the counter, buys or asks for other goods.
    /// </summary>
    void Shop(RunRoom room, Random chance, bool isLast)
    {
        if (room.Board.IsOpen)
        {
            _blessings++;
            // Takes the first of nine slots that is empty and not cursed, and throws if there is
            // none.
            room.Lay(Enumerable.Range(0, 9).First(slot => IsFree(room.Driver.Find<BingoManager>(), slot)));
        }
        else if (!Popups.Get<NPCShopPopupUI>().IsOpen)
            GoToCounter(room.Driver);
        else if (isLast)
            room.Driver.Run(0.5f);
        else if (chance.Next(12) == 0)
            Reroll(room.Driver);
        else
            Buy(room, place: chance.Next(5));
    }

    void GoToCounter(GameDriver driver)
    {
        // The slowest single step stands for the opening of the shop. It is kept only if the shop
        // is open after the walk; otherwise Shop calls this again.
        double longest = 0;
        driver.KeyDown(Key.W);
        for (int step = 0; step < StepsToOpen; step++)
        {
            long start = Stopwatch.GetTimestamp();
            driver.Step();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        driver.KeyUp(Key.W);
        if (Popups.Get<NPCShopPopupUI>().IsOpen)
            _openingMilliseconds.Add(longest);
    }

    void Reroll(GameDriver driver)
    {
        // Counts attempts, whether or not the goods change.
        _rerolls++;
        NPCShopPopupUI shop = Popups.Get<NPCShopPopupUI>();
        if (shop.cancel.IsActive)
        {
            driver.Click(shop.cancel);
            // The button that appears there ignores presses for a moment.
            driver.Run(0.5f);
        }
        driver.Click(shop.rerollGoldButton.IsActive ? shop.rerollGoldButton : shop.rerollAdFreeButton);
    }

    void Buy(RunRoom room, int place)
    {
        // A purchase takes two presses on the same button, and either may have no effect.
        // Comparing the sold flags before and after counts only what was really sold.
        int sold = Sold(room);
        Button good = Popups.Get<NPCShopPopupUI>().shopSlots[place].purchaseButton;
        room.Driver.Click(good);
        room.Driver.Run(0.4f);
        room.Driver.Click(good);
        _bought += Sold(room) - sold;
    }

    static bool IsFree(BingoManager board, int slot) =>
        board.GetCurrentBoardState().At(slot) is null && !board.Curses.IsSlotCursed(slot);

    static int Sold(RunRoom room) => room.Record.zerizShops.Sum(shop => shop.sold.Count(isSold => isSold));

    static bool IsAnyOwed(RunRoom room, ZerizShopStockSave shop) =>
        Enumerable.Range(0, shop.sold.Count).Any(place => IsOwed(room, shop, place));

    /// <summary>Whether the blessing in that place is sold, and not yet on the board.</summary>
    static bool IsOwed(RunRoom room, ZerizShopStockSave shop, int place) =>
        shop.sold[place]
        && shop.blessings[place] is { instanceId: { Length: > 0 } id }
        && !room.Hero.currentPlayerBlesses.MyArtifacts.ContainsKey(id);

    /// <summary>Remembers the goods of a shop each time it was refilled, and what the hero had then.</summary>
    sealed class Ledger
    {
        readonly Dictionary<int, (string Goods, Bag Had)> _fillings = [];

        /// <returns>What is wrong; null when goods, purse and board match.</returns>
        public string? Check(RunRoom room)
        {
            SaveLoadDataManager.InventoryRuntime purse = room.Save.Runtime.inventory;
            var has = new Bag(purse.gold, purse.keys, purse.pickaxes, room.Hero.currentPlayerBlesses.MyArtifacts.Count);
            // Without a recorded shop the purse must still be the starting one. More than one
            // recorded shop makes this throw.
            if (room.Record.zerizShops.SingleOrDefault() is not { } shop)
                return has == new Bag(Gold, 0, 0, 0) ? null : $"nothing was sold, and the hero has {has}";
            string goods = string.Join(" ", shop.itemIds.Zip(shop.finalPrices));
            // The first sight of a refill sets the baseline, after its own cost has been paid. If
            // 70 gold is left then, a good sold later for 20 must leave 50. It has to be seen
            // before anything from it is sold, or that price would be taken off twice.
            if (!_fillings.TryGetValue(shop.rerollCount, out (string Goods, Bag Had) filling))
                _fillings[shop.rerollCount] = filling = (goods, has);
            if (filling.Goods != goods)
                return $"{filling.Goods} became {goods}";
            Bag expected = filling.Had;
            for (int place = 0; place < shop.itemIds.Count; place++)
                if (shop.sold[place])
                    expected = expected.After(shop.itemIds[place], shop.finalPrices[place], IsOwed(room, shop, place));
            return has == expected
                ? null
                : $"the hero has {has} in place of {expected}, and the shop {goods}, sold "
                    + $"{string.Join(" ", shop.sold)}";
        }

        /// <summary>Forgets all refills that the disk doesn't know.</summary>
        public void Rewind(RunRoom room)
        {
            // With no shop on the disk, -1 lets all refills go. If the disk knows refill 1, then 0
            // and 1 stay and 2 goes.
            int last = room.Record.zerizShops.SingleOrDefault()?.rerollCount ?? -1;
            foreach (int later in _fillings.Keys.Where(filling => filling > last).ToArray())
                _fillings.Remove(later);
        }
    }

    /// <summary>
    /// As a record it compares by value, which the checks in Ledger rely on.
    /// </summary>
    sealed record Bag(int Gold, int Keys, int Pickaxes, int Blessings)
    {
        /// <summary>
        /// The price is always taken off, but an owed blessing isn't counted yet: from 100 gold,
        /// one for 30 gives 70 gold and no blessing, and one blessing once it lies on the board.
        /// Items without a case of their own only cost gold here.
        /// </summary>
        public Bag After(int item, int price, bool isOwed) =>
            DataManager.Instance.ItemDB.GetItemByID(item) switch
            {
                Bless => this with { Gold = Gold - price, Blessings = Blessings + (isOwed ? 0 : 1) },
                { itemID: (int)ItemIDType.Key } => this with { Gold = Gold - price, Keys = Keys + 1 },
                { itemID: (int)ItemIDType.PickAxe } => this with { Gold = Gold - price, Pickaxes = Pickaxes + 1 },
                _ => this with { Gold = Gold - price },
            };
    }
}
