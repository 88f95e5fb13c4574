/*
 * Visits the developer panel twice, each time with a new game and a new server, once with an
 * account marked for developers and once without. Press signs in, asks the server for all counts,
 * presses its way through the pages, synchronizes, and asks server and device again. Run then
 * compares device with server for the marked account, and the server before and after for the
 * other one. The counts are dictionaries of text, so Ask and Count must use the same names and
 * write their values in the same form.
 */
using System.Globalization;
using System.Numerics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Presses every button of the developer panel that gives something to the account. Afterwards device and server must
/// count the same, and an account that isn't marked for developers must have got nothing.
/// </summary>
static class PanelButtons
{
    /// <summary>
    /// This ends a page whose buttons keep changing their words, since each new label makes a
    /// button count as a new one.
    /// </summary>
    const int MostOnAPage = 600;
    const float NotchesPerTurn = -4;
    /// <summary>
    /// Ask, Count and the exception in Run must use the same key for the stones.
    /// </summary>
    const string Stones = "stones";

    /// <summary>All pages but those that only change a run, and the one that resets accounts.</summary>
    static readonly IReadOnlyList<CheatCategory> _pages =
    [
        .. CategoryEntry
            .All.Where(static entry =>
                entry.Group is not (CheatCategoryGroup.InRun or CheatCategoryGroup.Account)
                && entry.Category != CheatCategory.RunCurrency
            )
            .Select(static entry => entry.Category),
    ];

    [Trial(
        "--panel-buttons",
        "presses everything that gives on the developer panel, once for a developer and once for somebody "
            + "else, and compares what device and server count"
    )]
    public static int Run()
    {
        Visit marked = Press(isMarked: true),
            other = Press(isMarked: false);
        // Here the device is compared with the server after the last press. What the presses
        // changed is only reported, and doesn't decide the result.
        string[] different =
        [
            .. Differences(marked.Here, marked.There)
                .Select(name =>
                    $"{name}: {marked.Here.GetValueOrDefault(name)} here and "
                    + $"{marked.There.GetValueOrDefault(name)} there"
                ),
        ];
        // For the account that isn't marked, the server is compared with itself, before and after.
        // One stone afterwards is let through, two are a problem.
        string[] given =
        [
            .. Differences(other.Before, other.There)
                // The mine always has a stone on its next floor, for every account.
                .Where(name => name != Stones || other.There[name] != "1")
                .Select(name =>
                    $"{name}: {other.Before.GetValueOrDefault(name)} became " + $"{other.There.GetValueOrDefault(name)}"
                ),
        ];
        // The queue logs that the server refuses these gifts, as it should.
        other.Errors.RemoveAll(static error =>
            error.Contains("the server refuses it for good", StringComparison.Ordinal)
        );
        string[] problems = [.. marked.Errors, .. different, .. other.Errors, .. given];
        foreach (string problem in problems)
            Console.Error.WriteLine(problem);
        Trials.Tell(
            new
            {
                pressed = marked.Pressed,
                pressedByOther = other.Pressed,
                changed = Differences(marked.Before, marked.There).Count(),
                of = marked.Before.Count,
                different = different.Length,
                givenToOther = given.Length,
                exceptions = marked.Errors.Count + other.Errors.Count,
            }
        );
        return problems.Length == 0 ? 0 : 1;
    }

    /// <summary>The names under which the two have counted something else.</summary>
    static IEnumerable<string> Differences(Dictionary<string, string> one, Dictionary<string, string> other) =>
        one.Keys.Union(other.Keys).Where(name => one.GetValueOrDefault(name) != other.GetValueOrDefault(name));

    static Visit Press(bool isMarked)
    {
        var server = new OwnServer(store: global::Server.StoreMode.Trial);
        GameDriver driver = GameDriver.Start("1.Game", isDeveloper: true, language: "en", server: server);
        // The result holds this very list, so the errors that are added in the finally block after
        // the return still reach the caller.
        List<string> errors = [];
        try
        {
            driver.SignIn();
            driver.StepUntil(static () => Whereabouts.IsInCamp, 30);
            // The account has its id only after signing in, so it can't be marked earlier.
            if (isMarked)
                driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
            // The currencies are read again once the mark is set, and before the first count is
            // taken.
            Task read = driver.Find<UserCurrencyManager>().InitializeCurrency();
            driver.StepUntil(() => read.IsCompleted, 10);
            // This has to be asked before the first press, since Run measures by it what the
            // presses gave.
            Dictionary<string, string> before = Ask(driver);
            int pressed = _pages.Sum(page => PressAll(driver, page));
            // The device must have told the server everything and read it back before the two are
            // counted, or gifts still on their way would look like differences.
            Settle(driver);
            return new(pressed, before, Ask(driver), Count(driver), errors);
        }
        finally
        {
            // This also runs when a step above throws, so the game is disposed in that case too.
            errors.AddRange(driver.Log.Errors);
            driver.Log.Errors.Clear();
            driver.Dispose();
        }
    }

    /// <summary>
    /// Presses one button after another and searches anew after each, since a press may change the
    /// page, its labels or the popup on top. The result counts names, so a button that changes its
    /// words is pressed and counted again.
    /// </summary>
    static int PressAll(GameDriver driver, CheatCategory page)
    {
        var done = new HashSet<(string, int, int)>();
        while (done.Count < MostOnAPage && Find(driver, page, done) is { } next)
        {
            // The name is taken before the click, as the click may change the label that is part
            // of it.
            done.Add(NameOf(next));
            driver.Click(next);
            driver.Step();
            if (CheatManager.IsAnyPanelOpen)
                continue;
            // The button has closed the panel and led somewhere: he returns to the camp.
            driver.Run(1);
            // At most 20 popups are closed, each with half a second to go away, so one that always
            // comes back can't hold up the trial here. The wait for the camp then fails with a
            // timeout.
            for (int i = 0; i < 20 && UIManager.Instance.CurrentOpenPopup is { } popup; i++)
            {
                popup.Close();
                driver.Run(0.5f);
            }
            driver.StepUntil(static () => Whereabouts.IsInCamp, 30);
        }
        return done.Count;
    }

    /// <summary>The next button that wasn't pressed yet, on the visible part of the page or further down.</summary>
    static PanelCell? Find(GameDriver driver, CheatCategory page, HashSet<(string, int, int)> done)
    {
        // After a button has led back to the camp the panel is closed, and this opens it again on
        // the page that is being worked through.
        if (!CheatManager.IsAnyPanelOpen)
            CheatManager.Instance.SetActiveCategory(page);
        CheatScreen screen = driver.Find<CheatScreen>();
        if (screen.Category != page)
            CheatManager.Instance.SetActiveCategory(page);
        Area window = screen.page.Object.Get<Box>().AreaOnCanvas;
        var cells = new List<PanelCell>();
        while (true)
        {
            cells.Clear();
            screen.page.Object.GetAllInChildren(cells);
            if (cells.Find(cell => IsInReach(cell, page, window) && !done.Contains(NameOf(cell))) is { } next)
                return next;
            // The place before the scroll is kept to recognize the end: when the content hasn't
            // moved 0.1 seconds after the turn, nothing lies further down, and null tells PressAll
            // that the page is done.
            float at = screen.page.scroll.content.Shift.Y;
            driver.Scroll(screen.page, NotchesPerTurn);
            driver.Run(0.1f);
            if (screen.page.scroll.content.Shift.Y == at)
                return null;
        }
    }

    /// <summary>Whether the cell is a button that lies in sight, and may be pressed here.</summary>
    static bool IsInReach(PanelCell cell, CheatCategory page, Area window)
    {
        // Buttons that sort the pieces would hide most of them.
        bool sorts = page == CheatCategory.Equipment && cell.chosen is not null;
        // The cell must lie in the window with its whole height. With a window from 0 to 1000, a
        // cell from 950 to 1050 has to wait until the page has been scrolled.
        Area area = cell.Object.Get<Box>().AreaOnCanvas;
        return !sorts
            && cell.Object.Get<Touchable>() is { isPressable: true }
            && area.Least.Y >= window.Least.Y
            && area.Most.Y <= window.Most.Y;
    }

    /// <summary>Several buttons of a page have the same words, so their place counts too.</summary>
    static (string Words, int X, int Y) NameOf(PanelCell cell)
    {
        // The place is cut to whole numbers, so 12.2 and 12.7 give the same name.
        Vector2 place = cell.Object.Get<Box>().at.Offset;
        return (cell.label.Value, (int)place.X, (int)place.Y);
    }

    /// <summary>
    /// Brings device and server to the same state: first the device tells what it still holds back,
    /// then balances, keys and items are read again in this order. A step that returns false leaves
    /// out those after it.
    /// </summary>
    static void Settle(GameDriver driver)
    {
        driver.TellAll();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(async _ =>
            await purse.SyncBalancesAsync(silent: true)
            && await purse.RefreshKeysFromCloudAsync(showLoading: false)
            && await driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true)
        );
    }

    /// <summary>
    /// Reads all counts from the server itself and not from what the device remembers. Several
    /// numbers may share one text, such as "3 0 1" for the keys, so their order must be the same as
    /// in Count.
    /// </summary>
    static Dictionary<string, string> Ask(GameDriver driver)
    {
        WalletPersistentStateResponse collected = driver.Ask(BackendClients.Wallet.GetPersistentStateAsync);
        WalletKeyResponse keys = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        List<InventoryEntry> bag = driver
            .Ask(static ct => BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct))
            .entries
            ?? [];
        // The balances come first, each under the currency name the server gives it. The entries
        // below are added under names of their own, and one with the same name would replace a
        // balance.
        Dictionary<string, string> all = driver
            .Ask(BackendClients.Wallet.GetBalancesAsync)
            .entries.ToDictionary(static one => one.currency, static one => $"{one.amount}");
        all["keys"] = $"{keys.goldenKey} {keys.dimensionKey} {keys.rootKey}";
        all["food"] = $"{collected.preservedFood} {collected.chocolate}";
        all["fragments"] =
            $"{collected.crystalFragments} {collected.universalFragment} "
            + $"{collected.equipmentFragmentNormal} {collected.equipmentFragmentLegend}";
        all["heroes"] = $"{In("fragmentbronik")} {In("fragmente100")} {In("fragmentshinobi")}";
        all["tickets"] = In("skin_ticket");
        all["shards"] = In("stone_shard");
        all["boxes"] = $"{In("unknown_equipment_normal")} {In("unknown_equipment_legend")}";
        all["pieces"] = $"{driver.Ask(BackendClients.Equipment.GetStateAsync).items?.Count ?? 0}";
        all[Stones] = $"{driver.Ask(BackendClients.Stone.GetStateAsync).items.Count}";
        all["mine"] = $"{driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync).floorProgress}";
        return all;

        // An item that isn't in the bag counts as 0, to match the number that the device holds for
        // it.
        string In(string item) =>
            (bag.Find(one => one.itemId == item)?.count ?? 0).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Reads the same counts from what the device holds. The first five names must be the server's
    /// currency names, letter for letter, because Differences pairs the values by name. A currency
    /// that only the server lists would be reported as a difference.
    /// </summary>
    static Dictionary<string, string> Count(GameDriver driver)
    {
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        return new()
        {
            ["CrystalStone"] = $"{own.crystalStones}",
            ["Grindstone"] = $"{own.grindstone}",
            ["PhantasmStone"] = $"{own.phantasmStone}",
            ["StarGem"] = $"{own.starGem}",
            ["StarSeed"] = $"{own.starSeed}",
            ["keys"] = $"{own.goldenKey} {own.dimensionKey} {own.rootKey}",
            ["food"] = $"{own.preservedFood} {own.chocolate}",
            ["fragments"] =
                $"{own.crystalFragments} {own.universalFragment} {own.equipmentFragmentNormal} "
                + $"{own.equipmentFragmentLegend}",
            ["heroes"] = $"{own.fragmentBronik} {own.fragmentE100} {own.fragmentShinobi}",
            ["tickets"] = $"{own.skinTicket}",
            ["shards"] = $"{own.stoneShard}",
            ["boxes"] = $"{own.unknownEquipmentNormal} {own.unknownEquipmentLegend}",
            ["pieces"] = $"{driver.Find<EquipmentManager>().Inventory.Count}",
            [Stones] = $"{driver.Find<StoneManager>().Inventory.Count}",
            ["mine"] = $"{HiddenMineLocalState.FloorProgress}",
        };
    }

    /// <param name="Before">What the server counted before the first press.</param>
    /// <param name="There">What it counts after the last one.</param>
    /// <param name="Here">What the device counts then.</param>
    sealed record Visit(
        int Pressed,
        Dictionary<string, string> Before,
        Dictionary<string, string> There,
        Dictionary<string, string> Here,
        List<string> Errors
    );
}
