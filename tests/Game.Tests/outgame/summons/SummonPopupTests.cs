/*
 * Taps, clicks and presses keys through the two popups that show what a summon brought: the box of
 * equipment and the cards of heroes. Results are mostly handed to a popup directly, so showing
 * them costs nothing and the pieces are known; only drawing again goes to the server and spends
 * stones. Show starts the box, and Ready also skips to its end, where the buttons can be used.
 * AreButtonsReady turns false when a new show begins, which is how the tests notice that the next
 * draw has arrived.
 */
using System.Numerics;
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>The shows after a summon, as a player taps through them.</summary>
public sealed class SummonPopupTests : IDisposable
{
    /// <summary>
    /// Item ids, each named after what the tests need it for. Show turns them into equipment.
    /// </summary>
    const int Common = 10001,
        Uncommon = 11201,
        Rare = 12101,
        Bolt = 13306,
        Legend = 14105;

    readonly SummonGame _game = new("ground");

    GameDriver Driver => _game.Driver;
    EquipGachaResultPopup Box => Popups.Get<EquipGachaResultPopup>();
    GachaResultPopup Heroes => Popups.Get<GachaResultPopup>();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The plan has three steps and then the opening. Rare, Common and Uncommon give two level-ups
    /// and open2, because only the best piece counts, wherever it stands in the row.
    /// </summary>
    [Theory]
    [InlineData("keep keep keep open0", Common, Common)]
    [InlineData("level-up level-up level-up open3", Common, Legend)]
    [InlineData("open1", Uncommon)]
    [InlineData("open2", Rare, Common, Uncommon)]
    public void The_plan_ends_with_the_colour_of_the_best_piece(string end, params int[] pieces)
    {
        Show(pieces);
        string plan = string.Join(' ', Box.Plan);
        Assert.EndsWith(end, plan, StringComparison.Ordinal);
        // The level-ups stop at three, since no more steps come before the opening.
        Assert.Equal(
            (4, Math.Min(3, pieces.Max(static id => (int)EquipmentKind.Of(id).Rarity))),
            (Box.Plan.Count(), Box.Plan.Count(static step => step == "level-up"))
        );
    }

    [Fact]
    public void Fast_taps_are_kept_and_shown_one_after_the_other()
    {
        Show(Common, Bolt);
        Driver.Run(1.3f);
        // All six taps come at once, two more than the plan has steps.
        for (int i = 0; i < 6; i++)
            Driver.Click(Box.screenClickButton);
        // Looks at the stars each half second. The kept taps light 1, 2 and 3 of them in turn, and
        // the fourth opens the box, so the number stays at 3.
        List<int> lit = [];
        for (int i = 0; i < 4; i++)
        {
            lit.Add(Box.stars.counterSlots.Count(star => star.tint != Box.stars.counterDisabledColor));
            Driver.Run(0.5f);
        }
        Assert.Equal([1, 2, 3, 3], lit);
        Assert.False(Box.AreButtonsReady || Box.skipButtonRoot.IsActive);
        Driver.StepUntil(() => Box.AreButtonsReady, maxSeconds: 4);
        Driver.Run(0.5f);
        // Two pieces take the last two of the ten places. The places before them and the single
        // one stay empty.
        Assert.Equal(
            (Common, Bolt),
            (Box.pieces.slots10[8].Equipment?.Data.itemID, Box.pieces.slots10[9].Equipment?.Data.itemID)
        );
        Assert.False(Box.pieces.slots10[7].IsActive || Box.pieces.slot1.IsActive || Box.pieces.names10[7].IsActive);
        Assert.Equal("<sprite=icons/crown> Bolt Bracelet", Box.pieces.names10[9].Value);
        Driver.Click(Box.confirmButton);
        Driver.Run(0.5f);
        Assert.False(Box.IsOpen);
    }

    /// <summary>
    /// The hint is fully visible before each of the four taps that the plan needs, and gone after
    /// the last.
    /// </summary>
    [Fact]
    public void The_box_asks_for_taps_until_it_opens()
    {
        Show(Common);
        Driver.Run(1.3f);
        for (int taps = 0; taps < 4; taps++)
        {
            Assert.Equal(1, Box.hint.Object.Get<Group>()?.alpha);
            Driver.Click(Box.screenClickButton);
            Driver.Run(0.6f);
        }
        Assert.Equal(0, Box.hint.Object.Get<Group>()?.alpha);
    }

    [Fact]
    public void A_shut_box_fits_the_window_also_when_that_changes()
    {
        foreach ((int width, int height, float scale) in ((int, int, float)[])[(1280, 720, 1.5f), (540, 960, 1)])
        {
            Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
            // The box is shown only in the first round. In the second it's already open, so it has
            // to follow the change of the window.
            if (!Box.IsOpen)
                Show(Common);
            Driver.Run(1.3f);
            Assert.Equal(scale, Box.scene.Object.LocalScale.X);
        }
    }

    /// <summary>Before that, the tap was meant for what had been on the screen.</summary>
    [Fact]
    public void A_tap_on_a_hero_goes_on_once_he_is_seen()
    {
        Heroes.ShowResults([new(Item(ItemIDType.FragmentLuen), 1, ItemRarity.Common)], showRetry: true);
        // The tap after 0.9 seconds comes too early and does nothing. The one 0.9 seconds later
        // makes the buttons ready.
        foreach (bool isSeen in (ReadOnlySpan<bool>)[false, true])
        {
            Driver.Run(0.9f);
            Driver.Click(Heroes.screenClickButton);
            Assert.Equal(isSeen, Heroes.AreButtonsReady);
        }
    }

    [Theory]
    [InlineData(Key.Space)]
    [InlineData(Key.Enter)]
    public void Keys_open_the_box_too(Key key)
    {
        // Four presses stand for the four taps, one for each step of the plan.
        Show(Common);
        Driver.Run(1.3f);
        for (int i = 0; i < 4; i++)
            Driver.Press(key);
        Driver.StepUntil(() => Box.AreButtonsReady, maxSeconds: 6);
        Assert.Equal(Common, Box.pieces.slot1.Equipment?.Data.itemID);
    }

    [Fact]
    public void Skipping_shows_all_at_once_and_a_newer_summon_hides_the_older_one()
    {
        Show(Common, Common, Legend);
        Driver.Run(0.5f);
        // While the show runs, Escape skips to its end and leaves the box open.
        Driver.Press(Key.Escape);
        Assert.True(Box is { IsOpen: true, AreButtonsReady: true });
        Show(Rare);
        Assert.False(Box.AreButtonsReady);
        Driver.Run(0.3f);
        Driver.Click(Box.skipButton);
        Driver.Run(0.5f);
        // The older summon filled the layout for ten. The newer one has a single piece, so that
        // layout must be hidden and only its own piece seen.
        Assert.Equal(
            (true, false, Rare, "Summon 1"),
            (
                Box.pieces.slot1.IsActive,
                Box.pieces.layout10.IsActive,
                Box.pieces.slot1.Equipment?.Data.itemID,
                Box.retryLabelText.Value
            )
        );
        // Nothing is left to skip, so now Escape closes the box.
        Driver.Press(Key.Escape);
        Driver.Run(0.5f);
        Assert.False(Box.IsOpen);
    }

    [Fact]
    public void Drawing_again_pays_once_and_both_buttons_wait_for_it()
    {
        Ready(Common, Common);
        // The long delay leaves time to try everything that could pay twice or leave too early.
        Driver.Server.DelaySeconds = 1;
        Driver.Click(Box.retryButton);
        Driver.Run(0.3f);
        Assert.False(Box.retryButton.isPressable || Box.confirmButton.isPressable);
        // A second press, Escape and even closing from code must have no effect while the draw is
        // under way.
        Driver.Click(Box.retryButton);
        Driver.Press(Key.Escape);
        Box.Close();
        Driver.StepUntil(() => !Box.AreButtonsReady, maxSeconds: 3);
        // Two pieces were shown, and drawing again after more than one means ten: 100 - 10 = 90
        // stones and ten pieces, once.
        Assert.Equal((true, SummonGame.FirstStones - 10, 10), (Box.IsOpen, _game.Stones, _game.Pieces));
    }

    /// <summary>Galleries open every screen without anything to show.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_draws_again_before_anything_was_drawn(bool isBox)
    {
        // Both popups share this base, so one test covers the button of either.
        SummonResultPopup bare = isBox ? Box : Heroes;
        bare.Open();
        Driver.Run(0.5f);
        bare.retryButton.Press();
        Driver.Run(1);
        Assert.Equal(SummonGame.FirstStones, _game.Stones);
    }

    [Fact]
    public void Drawing_again_without_a_line_leaves_everything_as_it_was()
    {
        Ready(Common, Common);
        Driver.Server.IsCut = true;
        Driver.Click(Box.retryButton);
        Driver.Run(1);
        // The failed draw gives the buttons back and leaves the old result on the screen, with all
        // stones still there.
        Assert.Equal(
            (true, true, SummonGame.FirstStones),
            (Box.AreButtonsReady, Box.retryButton.isPressable, _game.Stones)
        );
    }

    /// <summary>
    /// Whoever goes on tapping to see what has come suddenly has the button for the next draw under his finger.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_row_of_presses_that_skips_the_show_pays_for_no_other(bool isByKeys)
    {
        Ready(Common, Common);
        // The place is remembered and not the button, because a finger taps the same spot whatever
        // lies there by then.
        Vector2 place = Box.retryButton.Object.Get<Box>().AreaOnCanvas.Middle;
        Driver.Run(0.5f);
        if (isByKeys)
        {
            // Tab brings up the cursor of the keys, which is then put on the button for the next
            // draw.
            Driver.Press(Key.Tab);
            KeyCursor.Instance.Offer(Box.retryButton);
            Driver.Run(0.5f);
        }
        // This first press is meant and pays ten stones. All later ones belong to the row that
        // must not pay.
        Press();
        Driver.StepUntil(() => !Box.AreButtonsReady, maxSeconds: 3);
        Assert.Equal(SummonGame.FirstStones - 10, _game.Stones);
        Driver.Run(0.5f);
        Driver.Press(Key.Escape);
        Assert.True(Box.AreButtonsReady);
        // Five presses, 0.2 seconds apart, begin just when skipping has brought the buttons back.
        for (int press = 0; press < 5; press++)
        {
            Driver.Run(0.2f);
            Press();
        }
        Driver.Run(1);
        // Only the first draw was paid. The row of keys ends with the box closed, while the taps
        // leave it open.
        Assert.Equal((SummonGame.FirstStones - 10, !isByKeys), (_game.Stones, Box.IsOpen));

        void Press()
        {
            if (isByKeys)
                Driver.Press(Key.Enter);
            else
                Driver.Tap(place);
        }
    }

    [Fact]
    public void Who_lacks_stones_reads_that_and_pays_nothing()
    {
        // Ten draws of ten use up all 100 stones.
        Driver.Ask(async _ =>
        {
            for (int i = 0; i < 10; i++)
                await _game.Summons.RequestAllGacha(10);
        });
        Ready(Common, Common);
        Assert.Contains("dear", Box.retryCostText.Value);
        // The player already owns the pieces of those draws, so the check compares with their
        // number and not with 0.
        int pieces = _game.Pieces;
        Driver.Click(Box.retryButton);
        Driver.Run(0.5f);
        Assert.Equal((false, pieces), (Box.IsOpen, _game.Pieces));
    }

    /// <summary>He would have left, and paid all the same.</summary>
    [Fact]
    public void Nobody_leaves_while_his_stones_are_counted_for_the_next_draw()
    {
        Ready(Common, Common);
        // The game no longer relies on its balances and shows 8 stones, too few for ten, while the
        // server still has 100. It has to ask before it can refuse or draw.
        Driver.ForgetBalances();
        _game.Save.Server.crystalStones = 8;
        Driver.Server.DelaySeconds = 2;
        Driver.Click(Box.retryButton);
        Driver.Run(1);
        // A second after the press the answer is still on its way, so this Escape falls into the
        // waiting.
        Driver.Press(Key.Escape);
        Driver.Run(0.5f);
        Assert.True(Box.IsOpen);
        Driver.StepUntil(() => !Box.AreButtonsReady, maxSeconds: 15);
        Assert.Equal((true, 10), (Box.IsOpen, _game.Pieces));
    }

    [Fact]
    public void Once_stones_were_bought_the_next_draw_is_no_longer_too_dear()
    {
        // Only the number on the device is set to 0, which makes even a single draw at one stone
        // too dear.
        _game.Save.Server.crystalStones = 0;
        Heroes.ShowResults([new(Item(ItemIDType.FragmentLuen), 1, ItemRarity.Common)], showRetry: true);
        Assert.Contains("dear", Heroes.retryPriceText.Value);
        Driver.Ask(_ => _game.Purse.PurchaseShopItemSecureAsync(nameof(ItemIDType.CrystalStone), 1));
        // The open popup has to renew its price by itself, as it isn't shown again after the
        // purchase.
        Assert.DoesNotContain("dear", Heroes.retryPriceText.Value);
    }

    [Fact]
    public void A_lesson_offers_no_second_draw()
    {
        // Set before the results are shown, so that the box already knows of the lesson when it
        // sets up its buttons.
        Driver.Manager<TutorialManager>().IsTutorialActive = true;
        Ready(Common);
        Assert.False(Box.retryButton.IsActive);
    }

    /// <summary>
    /// One fragment comes as Common with the plain clip, fifty as Unique with the legendary one.
    /// The skipped round also leaves out the button for another draw.
    /// </summary>
    [Theory]
    [InlineData(1, "normal", "Luen", false)]
    [InlineData(50, "legend", "Luen", true)]
    public void A_hero_steps_out_of_his_frame(int amount, string clip, string name, bool isSkipped)
    {
        Heroes.ShowResults(
            [new(Item(ItemIDType.FragmentLuen), amount, amount == 1 ? ItemRarity.Common : ItemRarity.Unique)],
            showRetry: !isSkipped
        );
        Assert.True(Heroes.cover.IsActive);
        Driver.Run(0.2f);
        Assert.Equal((clip, name, false), (Heroes.animator.Playing, Heroes.nameText.Value, Heroes.cover.IsActive));
        if (isSkipped)
            Driver.Click(Heroes.skipButton);
        else
        {
            // At 3.3 seconds in all the skip button has gone but the others aren't ready. At 3.8
            // they are.
            Driver.Run(3.1f);
            Assert.False(Heroes.skipButtonRoot.IsActive || Heroes.AreButtonsReady);
            Driver.Run(0.5f);
        }
        Assert.Equal((true, !isSkipped), (Heroes.AreButtonsReady, Heroes.retryButton.IsActive));
        Driver.Run(0.5f);
        Driver.Click(Heroes.closeButton);
        Driver.Run(0.5f);
        Assert.False(Heroes.IsOpen);
    }

    [Fact]
    public void Ten_cards_are_those_of_the_newest_draw()
    {
        // This is a real draw and costs ten stones. Handing over the results below costs none.
        Heroes.ShowResults(Driver.Ask(_ => _game.Summons.RequestFragmentGacha(10)), showRetry: true);
        Driver.Run(0.2f);
        Driver.Click(Heroes.skipButton);
        Driver.Run(0.5f);
        Assert.Equal(
            (10, "Summon 10"),
            (Heroes.slots10.Count(static card => card.IsActive), Heroes.retryLabelText.Value)
        );
        // Two results after ten: eight of the cards have to disappear.
        Heroes.ShowResults(
            [
                new(Item(ItemIDType.FragmentNiv), 3, ItemRarity.Uncommon),
                new(Item(ItemIDType.FragmentE100), 1, ItemRarity.Common),
            ],
            showRetry: true
        );
        Driver.Run(0.2f);
        // Niv is handed over first but stands second, after the more common E100.
        Assert.Equal(
            ("E100 x1, Niv x3", 2),
            (
                string.Join(
                    ", ",
                    Heroes
                        .slots10.Where(static card => card.IsActive)
                        .Select(static card => $"{card.heroName.Value} {card.count.Value}")
                ),
                Heroes.slots10.Count(static card => card.IsActive)
            )
        );
        Driver.Click(Heroes.skipButton);
        Driver.Run(0.5f);
        Assert.EndsWith(" 10", Heroes.retryPriceText.Value);
        Driver.Click(Heroes.retryButton);
        Driver.StepUntil(() => !Heroes.AreButtonsReady, maxSeconds: 3);
        // Ten stones went on the draw at the start and ten on the button: 100 - 20 = 80.
        Assert.Equal(SummonGame.FirstStones - 2 * 10, _game.Stones);
    }

    [Fact]
    public void The_die_opens_the_odds_in_the_browser_or_without_one_in_the_game()
    {
        Ready(Common);
        Driver.Click(Box.Object.GetInChildren<OddsButton>());
        // The desktop of the tests only notes what it's asked to open, so no browser starts.
        var desktop = (TestDesktop)Game.Of<IDesktop>();
        SystemMessageUI said = Driver.Find<PopupCanvasManager>().messages.systemMessageUIType2;
        Assert.Equal(
            ($"{BackendEndpoints.FunctionsBaseUrl}/odds?language=en-US", "This opens in your browser."),
            (desktop.Opened.Single().ToString(), said.messageText.Value)
        );
        // Without a browser the same button shows the odds inside the game.
        desktop.HasBrowser = false;
        Driver.Click(Box.Object.GetInChildren<OddsButton>());
        Driver.Run(0.5f);
        Assert.True(Popups.Get<OddsPopup>().IsOpen);
        string words = Popups.Get<OddsPopup>().words.Value;
        Assert.Contains("Legendary: 0.3%", words);
        // After a hero, and from the stones, one comes to theirs.
        Assert.Equal("#heroes", Heroes.Object.GetInChildren<OddsButton>(alsoInactive: true).part);
        Popups.Get<OddsPopup>().Close();
        // Opened for one part, the text begins with the heading of that part, which is
        // highlighted.
        ServerPages.OpenOdds("#stones");
        Driver.Run(0.5f);
        string stones = Game.Of<Texts>().Get("page.odds.stones.title");
        // In the full text the heading stands well after the start, so the beginning checked below
        // shows a real jump. A missing heading would give -1 and fail here.
        Assert.InRange(words.IndexOf(stones, StringComparison.Ordinal), 100, words.Length);
        Assert.StartsWith($"\n<highlight>{stones}", Popups.Get<OddsPopup>().words.Value);
    }

    Item Item(ItemIDType item) => Driver.Find<DataManager>().ItemDB.GetItemByID((int)item);

    /// <summary>
    /// The cast fails for an id that isn't equipment, which keeps other items out of the box.
    /// </summary>
    void Show(params int[] pieces) => Box.ShowResults([.. pieces.Select(id => (EquipmentItem)Item((ItemIDType)id))]);

    /// <summary>
    /// Skips the show so that a test can start at the buttons. The pauses let the box come up
    /// before the skip and settle after it.
    /// </summary>
    void Ready(params int[] pieces)
    {
        Show(pieces);
        Driver.Run(0.3f);
        Driver.Click(Box.skipButton);
        Driver.Run(0.4f);
    }
}
