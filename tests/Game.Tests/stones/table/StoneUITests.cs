/*
 * Plays through the stone table: choosing, setting and comparing stones, and breaking them up
 * singly or by rarity. Each test first hands out stones through StoneGame, then opens the table
 * and uses its buttons and keys. Shown and News turn the filled cells of the tray into short
 * texts, so that one comparison covers both the stones and their order. In these texts a stone is
 * the number of its rarity, from 0 for common over 2 for rare to 4 for legendary.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static ItemRarity;

/// <summary>The table, with the real server.</summary>
public sealed class StoneUITests : IDisposable
{
    readonly StoneGame _game = new(scene: "ground");

    GameDriver Driver => _game.Driver;
    SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The stones are found in mixed order and must be sorted from the best down, 4 2 0, with the
    /// first in hand. A legendary stone fills four rows, so the fifth, at index 4, is free for the
    /// progress.
    /// </summary>
    [Fact]
    public void The_best_stone_is_in_hand_and_says_what_it_has_and_needs()
    {
        _game.Find(Common, Legend, Rare);
        StoneUI table = Open();
        Assert.Equal(
            ("Stones (3/300)", "Legendary Stone", "4 2 0", "new new new"),
            (table.titleText.Value, table.inHand.nameText.Value, Shown(table), News(table))
        );
        // The lines of the stone, then how far it is to the next rarity.
        Assert.Equal(
            (4, "Refine 0/48"),
            (table.inHand.rows.Count(static row => row.HasOption), table.inHand.rows[4].progress?.number.Value)
        );
        Assert.EndsWith(
            $"> {StoneRerollCostTable.GetCost(Legend, 0)}",
            table.inHand.refineText.Value,
            StringComparison.Ordinal
        );
        // New stones are marked for one visit.
        Assert.False(Save.HasPendingStoneInventoryPin());
        // The save has forgotten the marks while the table is still open, but only the next
        // opening shows the cells without them.
        table.Close();
        Driver.Run(0.5f);
        Assert.DoesNotContain("new", News(Open()), StringComparison.Ordinal);
    }

    /// <summary>
    /// The server is made to answer that the inventory is full, so the granted stone stays in the
    /// queue. Opening the table must say so, and must say nothing any more once there is room and
    /// the stone was delivered.
    /// </summary>
    [Fact]
    public void Whoever_looks_for_a_stone_that_has_no_room_reads_that_it_waits()
    {
        _game.Find(Common);
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["stoneAdd"] = """{"ok":true,"data":{"ok":false,"error":"ERR_INVENTORY_FULL","items":[]}}""",
        };
        _game.Stones.GrantByItemId(StonePromoteProgress.GetItemIdForRarity(Legend), rollSubOptions: true);
        // The table can only tell of a waiting stone when the queue has learnt of the refusal, so
        // it isn't opened earlier.
        Driver.StepUntil(static () => DurableOutboundQueue.IsWaitingForRoom(AuthRuntimeContext.Uid), maxSeconds: 5);
        StoneUI table = Open();
        Assert.Equal(Game.Of<Texts>().Get("stone.waits"), Driver.Message);
        table.Close();
        Driver.Server.Instead = null;
        // Makes room by breaking a stone up. The seconds after it give the queue time to send the
        // waiting stone again.
        Driver.Ask(_ => _game.Stones.DisassembleAsync(_game.Stones.Inventory[0].InstanceID));
        Driver.Run(5);
        Open();
        Assert.Equal("", Driver.Message);
    }

    /// <summary>
    /// The same key sets the stone in hand and takes a worn one out. A worn stone leaves the tray
    /// but still counts in the title, so it stays at 3/300 while only 2 0 are shown.
    /// </summary>
    [Fact]
    public void One_press_sets_a_stone_and_takes_it_out_again()
    {
        _game.Find(Common, Legend, Rare);
        StoneUI table = Open();
        Driver.Press(Key.Enter);
        Assert.Equal(
            ("Stones (3/300)", "2 0", Legend, true, false),
            (
                table.titleText.Value,
                Shown(table),
                table.equipSlots[0].Stone?.CurrentRarity,
                table.unequipButton.IsActive,
                table.equipButton.IsActive
            )
        );
        // The news of the hero's new power hides no part of the table.
        PowerUpIndicatorController news = Driver.Find<PopupCanvasManager>().powerUpIndicator;
        // Shows the news with made-up numbers; only its place matters. After a second the whole
        // ribbon must lie at smaller Y than the title, so that the two don't overlap.
        news.Show(1, 2);
        Driver.Run(1);
        Assert.True(news.ribbonTransform.AreaOnCanvas.Most.Y < table.titleText.Object.Get<Box>().AreaOnCanvas.Least.Y);
        // A worn stone can't be broken up.
        Assert.False(table.decomposeButton.isPressable);
        // The legendary stone is worn, so the first cell now holds the rare one.
        Driver.Click(Cell(table, 0));
        Assert.Equal("Rare Stone", table.inHand.nameText.Value);
        // The socket is taken, so this is an exchange: the rare stone goes in and the legendary
        // one returns to the head of the tray, 4 0.
        Driver.Click(table.equipButton);
        Assert.Equal(("4 0", Rare), (Shown(table), table.equipSlots[0].Stone?.CurrentRarity));
        Driver.Press(Key.Enter);
        Assert.Equal(("4 2 0", null), (Shown(table), table.equipSlots[0].Stone));
    }

    /// <summary>
    /// Index 1 is the second socket, which is still closed. Its hint takes the place of the stone
    /// in hand, so the two are never shown together here.
    /// </summary>
    [Fact]
    public void A_closed_socket_says_what_opens_it()
    {
        _game.Find(Common);
        StoneUI table = Open();
        Driver.Click(table.equipSlots[1]);
        Assert.Equal(
            (true, "Chapter 2\nstage 1", false),
            (table.unlockHintText.IsActive, table.opensWith[1].Value, table.inHand.Object.IsOn)
        );
    }

    /// <summary>
    /// The promised change is read before the stone is set and compared with the power measured
    /// before and after. If it rises from 100 to 130, the text must have said +30. With an empty
    /// socket nothing is replaced; with a worn stone the loss must be foretold with a minus.
    /// </summary>
    [Fact]
    public void Before_a_stone_is_set_it_is_compared_with_the_one_that_must_go()
    {
        Driver.Put<Player>("warrior", 4, 4);
        _game.Find(Legend, Common);
        StoneUI table = Open();
        int plain = Power();
        Assert.Equal((false, true), (table.inHand.replaced.IsActive, table.inHand.gain.IsActive));
        string promised = table.inHand.gain.Value;
        Driver.Click(table.equipButton);
        int strong = Power();
        Assert.Equal(($"<sprite=icons/swords> +{strong - plain}", false), (promised, table.inHand.gain.IsActive));
        Driver.Click(Cell(table, 0));
        // The stone was only chosen, so the power hasn't changed yet.
        Assert.Equal((true, strong), (table.inHand.replaced.IsActive, Power()));
        promised = table.inHand.gain.Value;
        Driver.Click(table.equipButton);
        // The power is read again here, after the exchange, while strong still holds the value
        // from before it.
        Assert.Equal($"<sprite=icons/swords> -{strong - Power()}", promised);

        // Counts as 0 when no power can be worked out, so a hero has to be put on the ground
        // before the table is opened.
        static int Power() => CombatPowerSnapshots.TryRoundActiveCombatPower(out int power) ? power : 0;
    }

    /// <summary>
    /// The tray has at least 100 cells and grows by rows of five: 101 stones need 105 cells, 105
    /// just fit, and 106 need 110. Without stones the tray is still there, but nothing is in hand.
    /// </summary>
    [Theory]
    [InlineData(0, 100)]
    [InlineData(101, 105)]
    [InlineData(105, 105)]
    [InlineData(106, 110)]
    public void The_tray_grows_by_whole_rows(int stones, int cells)
    {
        // Puts the list in directly, without saving it or marking the stones as new, because only
        // their number matters.
        _game.Stones.ApplyServerList(
            [
                .. Enumerable
                    .Range(0, stones)
                    .Select(static number => new StoneSaveData
                    {
                        instanceId = $"{number}",
                        itemId = StoneManager.StoneItemIdCommon,
                    }),
            ],
            save: false,
            markNewInventoryPin: false
        );
        StoneUI table = Open();
        Assert.Equal((cells, stones > 0), (table.slotContainer.Count, table.inHand.Object.IsOn));
    }

    /// <summary>
    /// A rare stone breaks without a question, a unique one only after a confirmation. Protecting
    /// the stone in hand blocks the button until the protection is lifted by a second click.
    /// </summary>
    [Fact]
    public void Plain_stones_break_at_once_and_better_ones_are_asked_for()
    {
        _game.Find(Rare, Unique);
        StoneUI table = Open();
        Driver.Click(table.protectButton);
        Assert.False(table.decomposeButton.isPressable);
        Driver.Click(table.protectButton);
        Driver.Click(table.decomposeButton);
        Driver.Run(0.5f);
        var question = Popups.Get<StoneDisassembleConfirmPopup>();
        Assert.Equal((true, "3 2"), (question.IsOpen, Shown(table)));
        Driver.Click(question.cancelButton);
        Driver.Run(0.5f);

        // Without an answer it comes back, and is in hand again.
        Driver.Click(Cell(table, 1));
        Driver.Server.IsCut = true;
        Driver.Click(table.decomposeButton);
        // As long as the answer is open, no other stones may be broken up.
        Assert.False(table.decomposeAllButton.isPressable);
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 60);
        Assert.Equal(("3 2", "Rare Stone"), (Shown(table), table.inHand.nameText.Value));
        Driver.Server.IsCut = false;
        // The same stone is tried again with the line restored. The shards must be worth exactly
        // one rare stone, so the failed try may not have paid anything.
        Driver.Click(table.decomposeButton);
        Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 10);
        Assert.Equal(("3", _game.WorthOf(Rare)), (Shown(table), _game.Shards));
    }

    /// <summary>
    /// Confirms four times: with nothing ticked, with a rarity that isn't there, with two that are,
    /// and with the same two when they are used up. Only the third may change the tray. The popup
    /// is the same object each time, so the first reference serves to the end.
    /// </summary>
    [Fact]
    public void Whole_rarities_go_in_one_handful()
    {
        _game.Find(Common, Uncommon, Common, Rare);
        StoneUI table = Open();
        StoneAllDecompositionConfirmPopupUI popup = Ask();
        Driver.Click(popup.confirmButton);
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 5);
        Assert.Equal("2 1 0 0", Shown(table));
        // The old message must be gone, or the wait for the next one would end at once.
        Driver.StepUntil(() => Driver.Message.Length == 0, maxSeconds: 10);
        // There are none of these.
        Ask();
        Driver.Click(popup.rarities[4]);
        Driver.Click(popup.confirmButton);
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 5);
        Driver.Run(0.5f);
        Ask();
        // The tick from the last try is still set, so this click removes it. The two after it
        // choose common and rare.
        Driver.Click(popup.rarities[4]);
        Driver.Click(popup.rarities[0]);
        Driver.Click(popup.rarities[2]);
        // The rarities stay ticked when the player goes back.
        Driver.Click(popup.cancelButton);
        Driver.Run(0.5f);
        Ask();
        // The counts stand in the order of the rarities: two common stones, one uncommon, one rare
        // and none of the other three.
        Assert.Equal(
            ("0 2", "2 1 1 0 0 0"),
            (
                string.Join(' ', StoneAllDecompositionConfirmPopupUI.GetSelectedRaritiesFromPrefs()),
                string.Join(' ', popup.counts.Select(static count => count.Value))
            )
        );
        Driver.Click(popup.confirmButton);
        Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 10);
        Assert.Equal(("1", _game.WorthOf(Common, Common, Rare)), (Shown(table), _game.Shards));
        Driver.Run(0.5f);
        Popups.Get<RewardPopup>().Close();
        Driver.Run(0.5f);
        // Both rarities are still ticked, but no stone of them is left.
        Ask();
        Driver.Click(popup.confirmButton);
        Driver.Run(0.5f);
        Assert.Contains("stones", Driver.Message, StringComparison.Ordinal);

        StoneAllDecompositionConfirmPopupUI Ask()
        {
            Driver.Click(table.decomposeAllButton);
            Driver.Run(0.5f);
            return Popups.Get<StoneAllDecompositionConfirmPopupUI>();
        }
    }

    StoneUI Open()
    {
        Driver.Find<PopupCanvasManager>().OpenStoneUI();
        Driver.Run(0.5f);
        return Popups.Get<StoneUI>();
    }

    StoneInventorySlotUI Cell(StoneUI table, int number) =>
        Driver.RowOf<StoneInventorySlotUI>(table.slotContainer, number);

    /// <summary>
    /// Looks only at the first ten cells. That is enough because the tests that read the tray hold
    /// at most four stones, and these stand at its front.
    /// </summary>
    IEnumerable<StoneInventorySlotUI> Filled(StoneUI table) =>
        Enumerable.Range(0, 10).Select(number => Cell(table, number)).Where(static cell => cell.Stone is not null);

    /// <summary>
    /// A rare stone before a common one gives "2 0", and an empty tray gives an empty text.
    /// </summary>
    string Shown(StoneUI table) => string.Join(' ', Filled(table).Select(static cell => (int)cell.Stone.CurrentRarity));

    /// <summary>
    /// A stone without a mark adds an empty word, so three of them leave two spaces and not an
    /// empty text.
    /// </summary>
    string News(StoneUI table) =>
        string.Join(' ', Filled(table).Select(static cell => cell.pinObject.IsOn ? "new" : ""));
}
