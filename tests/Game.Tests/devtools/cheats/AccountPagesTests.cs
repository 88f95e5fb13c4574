/*
 * Gives things to an account through the cheat panel and compares what the game has with what the
 * server has. Gifts names the page, the label, the amount and a way to count for each kind, and
 * Same insists that both sides agree at every count. A round counts, presses through Give, calms
 * the line, lets Settle bring both sides up to date and counts again. Mark makes the signed-in
 * account a developer on the server; tests that skip it expect refusals.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>
/// What belongs to an account, pressed by somebody who is marked on the server and by somebody who isn't.
/// </summary>
public sealed class AccountPagesTests : IDisposable
{
    /// <summary>
    /// The limit for each wait in Give and Settle, long enough for a bad line and its repeats.
    /// </summary>
    const float LongestSeconds = 90;

    readonly OwnServer _server = new();
    readonly GameDriver _driver;

    public AccountPagesTests()
    {
        _driver = GameDriver.Start("dim", isDeveloper: true, language: "en", server: _server);
        // Comes first, because the account's id is needed later, by Mark and for the outbound
        // queue.
        _driver.SignIn();
        Save.InitializeFromLocal();
        _driver.Find<StoneManager>().Initialize();
        Task read = _driver.Find<UserCurrencyManager>().InitializeCurrency();
        // Nothing awaits the task; the driver's steps carry it to its end, within 10 s.
        _driver.StepUntil(() => read.IsCompleted, 10);
    }

    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The last press of each line says what has come of it; then a good line must show the same number on both sides.
    /// </summary>
    [Theory]
    [InlineData(LineState.Calm, "given")]
    [InlineData(LineState.Slow, "given")]
    [InlineData(LineState.Twice, "given")]
    [InlineData(LineState.Cut, "")]
    [InlineData(LineState.Lost, "")]
    public void Each_press_counts_once_on_the_server_and_the_panel_says_what_came_of_it(LineState line, string said)
    {
        // Without this the server would refuse each gift, as the next test shows.
        Mark();
        foreach ((CheatCategory page, string label, int amount, Func<int> count) in Gifts())
        {
            // Read while the line is calm: no round has spoilt it yet, or the round before has
            // calmed it again.
            int before = count();
            _driver.Server.Behave(line, slowSeconds: 3);
            string status = Give(page, label, amount);
            // In the English format, 1000 must end in " +1,000: given". On a line that may fail,
            // the words after the first colon and space are compared with the three outcomes that
            // are allowed.
            if (said.Length > 0)
                Assert.EndsWith($" +{amount:N0}: {said}", status, StringComparison.Ordinal);
            else
                Assert.Contains(
                    status[(status.IndexOf(": ", StringComparison.Ordinal) + 2)..],
                    new[]
                    {
                        "given",
                        "here, and told to the server once there is a line",
                        "not confirmed by the server",
                    }
                );
            // A cut line can't have confirmed anything, so here the panel must not claim it.
            if (line == LineState.Cut)
                Assert.DoesNotContain("given", status, StringComparison.Ordinal);
            // Calm again before Settle and the count, which both need answers from the server.
            _driver.Server.Behave(LineState.Calm);
            Settle();
            int now = count();
            // With 5 before and 1000 given, 1005 passes and 2005, a gift counted twice, fails.
            // Staying at 5 passes only if the panel admitted that the gift wasn't confirmed.
            Assert.True(
                now == before + amount
                    || now == before && status.EndsWith("not confirmed by the server", StringComparison.Ordinal),
                $"{label}: {before} and {amount} are {now}, and the panel said: {status}"
            );
        }
    }

    [Fact]
    public void From_everybody_else_all_of_it_is_refused_and_nothing_has_changed()
    {
        foreach ((CheatCategory page, string label, int amount, Func<int> count) in Gifts())
        {
            int before = count();
            string status = Give(page, label, amount);
            // Either wording will do, but none that claims a gift.
            Assert.True(
                status.EndsWith("refused by the server", StringComparison.Ordinal)
                    || status.EndsWith("not confirmed by the server", StringComparison.Ordinal),
                status
            );
            Settle();
            // The label is in the tuple only so that a failure names the gift.
            Assert.Equal((label, before), (label, count()));
        }
        // The refusals are expected, so each logged error must be one of them before the log is
        // emptied.
        Assert.All(_driver.Log.Errors, static error =>
            Assert.Contains("the server refuses it for good", error, StringComparison.Ordinal)
        );
        _driver.Log.Errors.Clear();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Pieces_stones_and_the_mine_are_only_for_the_marked(bool isMarked)
    {
        if (isMarked)
            Mark();
        Press(CheatCategory.Equipment, "Ring");
        Press(CheatCategory.Equipment, "Legend");
        // The first visible cell with a picture is the piece to press, once both choices above are
        // made.
        _driver.Click(_driver.CellsOfPanel().First(static cell => cell.picture is not null && cell.Object.IsActive));
        Press(CheatCategory.StoneMine, "Mythic stone");
        _driver.GiveInPanel(CheatCategory.StoneMine, "Floors", 100);
        _driver.Run(2);
        // The marked get one piece, one stone and 100 floors; for everybody else all three stay at
        // 0.
        int count = isMarked ? 1 : 0;
        // First what the server holds. A missing list of pieces is null, which doesn't pass for 0.
        Assert.Equal(
            (count, count, 100 * count),
            (
                _driver.Ask(BackendClients.Equipment.GetStateAsync).items?.Count,
                _driver.Ask(BackendClients.Stone.GetStateAsync).items.Count,
                _driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync).floorProgress
            )
        );
        // Then the same numbers in the game, so that a refused gift can't linger on this side.
        Assert.Equal(
            (count, count, 100 * count),
            (
                _driver.Find<EquipmentManager>().Inventory.Count,
                _driver.Find<StoneManager>().Inventory.Count,
                HiddenMineLocalState.FloorProgress
            )
        );
        // Only refusals are taken out; any other error stays in the log.
        _driver.Log.Errors.RemoveAll(static error =>
            error.Contains("the server refuses it for good", StringComparison.Ordinal)
        );
    }

    [Fact]
    public void On_the_page_of_no_return_nothing_happens_without_two_presses()
    {
        // A fixed seed, so that each run makes the same presses and a failure can be repeated.
        var danger = new DangerPresses(_driver, new Random(1));
        for (int press = 0; press < 60; press++)
            Assert.Null(danger.Next());
        // Guards against an empty success: some of the 60 presses must really have been confirmed.
        Assert.True(danger.Confirmed > 3);
    }

    void Press(CheatCategory page, string text)
    {
        CheatManager.Instance.SetActiveCategory(page);
        _driver.Click(_driver.FindInPanel("cheat.name", text));
    }

    string Give(CheatCategory page, string label, int amount)
    {
        _driver.GiveInPanel(page, label, amount);
        _driver.Run(0.3f); // Until then the panel still tells of the gift before.
        // Waits for a status with this amount that is no longer the interim one. It looks at the
        // amount and not at the label, so the short run above matters.
        _driver.StepUntil(
            () =>
                _driver.StatusOfPanel() is var status
                && status.Contains($" +{amount:N0}: ", StringComparison.Ordinal)
                && !status.EndsWith("asking the server...", StringComparison.Ordinal),
            LongestSeconds
        );
        return _driver.StatusOfPanel();
    }

    void Mark() => _driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));

    /// <summary>One of each way to the server, and how many there are. The save must know it too.</summary>
    IEnumerable<(CheatCategory Page, string Label, int Amount, Func<int> Count)> Gifts()
    {
        // The count is a function and not a number: each call asks the server afresh, and so shows
        // the change between two calls.
        yield return (CheatCategory.PermanentCurrency, "Star Gem", 1000, () =>
            Same(
                Save.Server.starGem,
                _driver
                    .Ask(BackendClients.Wallet.GetBalancesAsync)
                    .entries.Find(static one => one.currency == "StarGem")
                    .amount
            )
        );
        yield return (CheatCategory.PermanentCurrency, "Root Key", 100, () =>
            Same(Save.Server.rootKey, _driver.Ask(BackendClients.Wallet.GetKeysAsync).rootKey)
        );
        yield return (CheatCategory.PermanentCurrency, "Chocolate", 1000, () =>
            Same(Save.Server.chocolate, _driver.Ask(BackendClients.Wallet.GetPersistentStateAsync).chocolate)
        );
        yield return (CheatCategory.PermanentCurrency, "Skin Ticket", 10, () =>
            Same(Save.Server.skinTicket, Bag("skin_ticket"))
        );
        yield return (CheatCategory.CharacterFragments, "E100", 500, () =>
            Same(Save.Server.fragmentE100, Bag("fragmente100"))
        );
        yield return (CheatCategory.CharacterFragments, "Mukhyeon", 50, () =>
            Same(Save.Server.fragmentMukhyeon, Bag("fragmentmukhyeon"))
        );
        yield return (CheatCategory.StoneMine, "Stone Shard", 100, () =>
            Same(Save.Server.stoneShard, Bag("stone_shard"))
        );
    }

    /// <summary>
    /// Forces a refresh, as an older answer could hide the gift. An item the account doesn't have
    /// counts as 0.
    /// </summary>
    int Bag(string item) =>
        _driver
            .Ask(ct => BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct))
            .entries.Find(one => one.itemId == item)
            ?.count
        ?? 0;

    /// <summary>
    /// Fails if the game and the server differ, and otherwise returns the number they share.
    /// </summary>
    static int Same(int here, long there)
    {
        Assert.Equal(there, here);
        return here;
    }

    /// <summary>Until the server has been told all, and has told all.</summary>
    void Settle()
    {
        // The queue must be empty first, or the balances could be read before the last gift has
        // arrived.
        _driver.StepUntil(() => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0, LongestSeconds);
        UserCurrencyManager purse = _driver.Find<UserCurrencyManager>();
        // Stops at the first of the three that fails, and the test fails with it.
        Assert.True(
            _driver.Ask(async _ =>
                await purse.SyncBalancesAsync(silent: true)
                && await purse.RefreshKeysFromCloudAsync(showLoading: false)
                && await _driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true)
            )
        );
    }
}
