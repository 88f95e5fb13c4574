/*
 * Plays the same visit twice, each on a server of its own: once with an account the server marks
 * as a developer's, once without the mark. Press signs in, notes the server's counts, presses its
 * way through the pages with PressAll and Find, lets both sides settle and notes the counts again.
 * Ask writes down what the server counts and Count what the device counts. Run compares these
 * lists by position, so both methods must give the same lines in the same order and wording.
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
    /// Ends a page whose buttons keep changing their words, since each new wording counts as a new
    /// button.
    /// </summary>
    const int MostOnAPage = 600;
    /// <summary>
    /// Find sees only what lies wholly in sight after a turn, so a turn must stay shorter than the
    /// window by at least a button's height, or buttons would be passed over.
    /// </summary>
    const float NotchesPerTurn = -4;

    static readonly IReadOnlyList<CheatCategory> _pages =
    [
        CheatCategory.PermanentCurrency,
        CheatCategory.CharacterFragments,
        CheatCategory.Equipment,
        CheatCategory.StoneMine,
        CheatCategory.Commerce,
        CheatCategory.Achievements,
        CheatCategory.Ranking,
        CheatCategory.Progress,
    ];

    [Trial(
        "--panel-buttons",
        "presses everything that gives on the developer panel, once for a developer and once for somebody "
            + "else, and compares what device and server count"
    )]
    public static int Run()
    {
        // The second visit begins only after the first has disposed its driver.
        Visit marked = Press(isMarked: true),
            other = Press(isMarked: false);
        // Lines are paired by position. "StarGem 900" on the server and "StarGem 905" on the
        // device give "StarGem 905 here and StarGem 900 there".
        string[] different =
        [
            .. marked
                .There.Zip(marked.Here)
                .Where(static pair => pair.First != pair.Second)
                .Select(static pair => $"{pair.Second} here and {pair.First} there"),
        ];
        // The mine always has a stone on its next floor, for every account.
        string[] given =
        [
            .. other
                .Before.Zip(other.There)
                .Where(static pair => pair.First != pair.Second && pair.Second != "stones 1")
                .Select(static pair => $"{pair.First} became {pair.Second}"),
        ];
        // The queue logs that the server refuses these gifts, as it should.
        other.Errors.RemoveAll(static error =>
            error.Contains("the server refuses it for good", StringComparison.Ordinal)
        );
        // For the other account only the server's counts matter, before against after. What its
        // device shows in the end isn't compared.
        string[] problems = [.. marked.Errors, .. different, .. other.Errors, .. given];
        foreach (string problem in problems)
            Console.Error.WriteLine(problem);
        // The number changed tells whether the presses had any effect for the developer. It is for
        // the reader and doesn't decide the result.
        Trials.Tell(
            new
            {
                pressed = marked.Pressed,
                pressedByOther = other.Pressed,
                changed = marked.Before.Zip(marked.There).Count(static pair => pair.First != pair.Second),
                of = marked.Before.Length,
                different = different.Length,
                givenToOther = given.Length,
                exceptions = marked.Errors.Count + other.Errors.Count,
            }
        );
        return problems.Length == 0 ? 0 : 1;
    }

    /// <summary>
    /// The game is started with isDeveloper in both visits, so the panel is there each time. Only
    /// the mark on the server differs.
    /// </summary>
    static Visit Press(bool isMarked)
    {
        var server = new OwnServer(store: global::Server.StoreMode.Trial);
        GameDriver driver = GameDriver.Start("1.Game", isDeveloper: true, language: "en", server: server);
        List<string> errors = [];
        try
        {
            driver.SignIn();
            driver.StepUntil(static () => Whereabouts.IsInCamp, 30);
            // The server marks an account by its uid, so this can't come before the sign-in.
            if (isMarked)
                driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
            // The currencies are read after the mark and before the first press, with ten seconds
            // for it to finish.
            Task read = driver.Find<UserCurrencyManager>().InitializeCurrency();
            driver.StepUntil(() => read.IsCompleted, 10);
            string[] before = Ask(driver);
            // The sum is also what does the pressing, page after page in the order of the list.
            int pressed = _pages.Sum(page => PressAll(driver, page));
            Settle(driver);
            // The arguments run from left to right, so the server is asked before the device is
            // counted. The record keeps the list itself, so the errors added in the finally block
            // below still reach Run.
            return new(pressed, before, Ask(driver), Count(driver), errors);
        }
        finally
        {
            // Copied before the log is cleared, and also when the visit ends with an exception.
            errors.AddRange(driver.Log.Errors);
            driver.Log.Errors.Clear();
            driver.Dispose();
        }
    }

    /// <summary>
    /// Presses until Find knows no further button or the limit is reached. Find enters each button
    /// in the set before it returns it, so the size of the set is the number of presses.
    /// </summary>
    static int PressAll(GameDriver driver, CheatCategory page)
    {
        var done = new HashSet<(string, int, int)>();
        while (done.Count < MostOnAPage && Find(driver, page, done) is { } next)
        {
            driver.Click(next);
            driver.Step();
            if (CheatManager.IsAnyPanelOpen)
                continue;
            // The button has closed the panel and led somewhere: he returns to the camp.
            driver.Run(1);
            // Closing one popup can bring up the next, so this goes on for up to 20 of them, half
            // a second each.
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
        if (!CheatManager.IsAnyPanelOpen)
            CheatManager.Instance.SetActiveCategory(page);
        CheatScreen screen = driver.Find<CheatScreen>();
        // A button may have left the panel open on another page, so the page is set again before
        // the search.
        if (screen.Category != page)
            CheatManager.Instance.SetActiveCategory(page);
        Area window = screen.page.Object.Get<Box>().AreaOnCanvas;
        var cells = new List<PanelCell>();
        while (true)
        {
            cells.Clear();
            screen.page.Object.GetAllInChildren(cells);
            // The order of the conditions matters: Add runs only for a button that may be pressed
            // now, and returns false for one already pressed. The search ends at the first hit, so
            // exactly one new name enters the set.
            if (cells.Find(cell => IsNext(cell, page, window) && done.Add(NameOf(cell))) is { } next)
                return next;
            // If a turn and a tenth of a second leave the content where it was, the end of the
            // page is reached. The search goes on from where the page stands and doesn't return to
            // the top by itself.
            float at = screen.page.scroll.content.Shift.Y;
            driver.Scroll(screen.page, NotchesPerTurn);
            driver.Run(0.1f);
            if (screen.page.scroll.content.Shift.Y == at)
                return null;
        }
    }

    /// <summary>Whether the cell is a button that lies in sight, and may be pressed here.</summary>
    static bool IsNext(PanelCell cell, CheatCategory page, Area window)
    {
        // Buttons that sort the pieces would hide most of them.
        bool sorts = page == CheatCategory.Equipment && cell.chosen is not null;
        // The button must lie in the window with its whole height. One cut off by the edge waits
        // for a later turn.
        Area area = cell.Object.Get<Box>().AreaOnCanvas;
        return !sorts
            && cell.Object.Get<Touchable>() is { isPressable: true }
            && area.Least.Y >= window.Least.Y
            && area.Most.Y <= window.Most.Y;
    }

    /// <summary>Several buttons of a page have the same words, so their place counts too.</summary>
    static (string Words, int X, int Y) NameOf(PanelCell cell)
    {
        // The offset is cut to whole numbers so that it compares exactly. A button whose words
        // change after a press gets a new name and is pressed again.
        Vector2 place = cell.Object.Get<Box>().at.Offset;
        return (cell.label.Value, (int)place.X, (int)place.Y);
    }

    /// <summary>
    /// What the device still has to tell goes out first, so that the counts read back include it.
    /// Each later read starts only if the one before it succeeded.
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
    /// Balances are sorted by ordinal name to meet the fixed order in Count: CrystalStone,
    /// Grindstone, PhantasmStone, StarGem, StarSeed. One currency more or less from the server
    /// would shift all the lines after it.
    /// </summary>
    static string[] Ask(GameDriver driver)
    {
        WalletPersistentStateResponse collected = driver.Ask(BackendClients.Wallet.GetPersistentStateAsync);
        WalletKeyResponse keys = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        // An answer without entries is taken as an empty bag.
        List<InventoryEntry> bag = driver
            .Ask(static ct => BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct))
            .entries
            ?? [];
        return
        [
            .. driver
                .Ask(BackendClients.Wallet.GetBalancesAsync)
                .entries.OrderBy(static one => one.currency, StringComparer.Ordinal)
                .Select(static one => $"{one.currency} {one.amount}"),
            $"keys {keys.goldenKey} {keys.dimensionKey} {keys.rootKey}",
            $"food {collected.preservedFood} {collected.chocolate}",
            $"fragments {collected.crystalFragments} {collected.universalFragment} "
                + $"{collected.equipmentFragmentNormal} {collected.equipmentFragmentLegend}",
            $"heroes {In("fragmentbronik")} {In("fragmente100")} {In("fragmentshinobi")}",
            $"tickets {In("skin_ticket")}",
            $"shards {In("stone_shard")}",
            $"boxes {In("unknown_equipment_normal")} {In("unknown_equipment_legend")}",
            $"pieces {driver.Ask(BackendClients.Equipment.GetStateAsync).items?.Count ?? 0}",
            $"stones {driver.Ask(BackendClients.Stone.GetStateAsync).items.Count}",
            $"mine {driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync).floorProgress}",
        ];

        // An item that isn't in the bag counts as 0, which matches a device field at zero.
        string In(string item) =>
            (bag.Find(one => one.itemId == item)?.count ?? 0).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// The device's side of Ask, read from the managers without asking the server. Whoever adds a
    /// line here must add it at the same place there.
    /// </summary>
    static string[] Count(GameDriver driver)
    {
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        return
        [
            $"CrystalStone {own.crystalStones}",
            $"Grindstone {own.grindstone}",
            $"PhantasmStone {own.phantasmStone}",
            $"StarGem {own.starGem}",
            $"StarSeed {own.starSeed}",
            $"keys {own.goldenKey} {own.dimensionKey} {own.rootKey}",
            $"food {own.preservedFood} {own.chocolate}",
            $"fragments {own.crystalFragments} {own.universalFragment} {own.equipmentFragmentNormal} "
                + $"{own.equipmentFragmentLegend}",
            $"heroes {own.fragmentBronik} {own.fragmentE100} {own.fragmentShinobi}",
            $"tickets {own.skinTicket}",
            $"shards {own.stoneShard}",
            $"boxes {own.unknownEquipmentNormal} {own.unknownEquipmentLegend}",
            $"pieces {driver.Find<EquipmentManager>().Inventory.Count}",
            $"stones {driver.Find<StoneManager>().Inventory.Count}",
            $"mine {HiddenMineLocalState.FloorProgress}",
        ];
    }

    /// <param name="Before">What the server counted before the first press.</param>
    /// <param name="There">What it counts after the last one.</param>
    /// <param name="Here">What the device counts then.</param>
    sealed record Visit(int Pressed, string[] Before, string[] There, string[] Here, List<string> Errors);
}
