/*
 * Plays the equipment screen inside a running game: a test gives pieces to the bag, calls Open,
 * then clicks, holds or presses keys and compares what the widgets show. xUnit builds a new
 * instance for each test, so the constructor starts a fresh game with a warrior in it and Dispose
 * ends that game. Time passes in steps of Driver.Run, and what is read before such a step is the
 * state right after the press. Cell, Shown, InHand and Number turn widgets into plain values, so
 * that one tuple can be compared at once.
 */
using System.Numerics;
using Engine;
using Xunit;
using static EquipmentGame;

/// <summary>The equipment screen, with the real server.</summary>
public sealed class EquipUITests : IDisposable
{
    readonly EquipmentGame _game = new(scene: "ground");
    readonly Player _hero;

    /// <summary>
    /// The field initialiser has already started the game when this body runs, so there is a scene
    /// to put him in. He is kept because Power reads his attributes.
    /// </summary>
    public EquipUITests() => _hero = _game.Driver.Put<Player>("warrior", 4, 4);

    GameDriver Driver => _game.Driver;
    SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    /// <summary>
    /// Computed anew at each use and written by the game's own formatter, so it can be compared as
    /// text with Number. The value is rounded to a whole number first.
    /// </summary>
    string Power => CombatPowerDisplayFormat.Format((int)MathF.Round(_hero.AttributeSystem.GetStableCombatPower()));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_best_piece_is_in_hand_and_one_press_puts_it_on()
    {
        _game.Give(Ruby, Pearl, RareRuby, Drop);
        EquipUI screen = Open();
        // The place beside it is still empty.
        Assert.False(screen.selectionPanel.wornWord.IsOn);
        // Has to be copied now, since Power follows the hero and would give the new value after
        // the press.
        string before = Power;
        Assert.Equal(("Gear (4)", RareRuby, before), (screen.titleText.Value, InHand(screen), Number(screen)));
        Driver.Click(screen.equipButton);
        // The number runs, and all the same the piece is worn by now.
        Assert.Equal((RareRuby, false), (screen.ringSlot.Equipment?.Data.itemID, screen.selectionPanel.Object.IsOn));
        // The hero's own power has changed already, without any game time. The number on the
        // screen gets there within the second that follows.
        Assert.NotEqual(before, Power);
        Driver.Run(1);
        Assert.Equal(Power, Number(screen));
        Assert.True(Driver.Find<PowerUpIndicatorController>().IsActive);
        // The news is over in time, and nothing was chosen meanwhile.
        Driver.Run(3);
        Assert.Equal(
            (false, false),
            (Driver.Find<PowerUpIndicatorController>(alsoInactive: true).IsActive, screen.selectionPanel.Object.IsOn)
        );

        // Taken off, it stays in hand.
        Driver.Click(screen.ringSlot);
        // The click on the ring place has put the worn piece in hand, and that brings up the
        // button to take it off.
        Driver.Click(screen.unequipButton);
        Assert.Equal((null, RareRuby, true), (screen.ringSlot.Equipment, InHand(screen), screen.equipButton.IsActive));
        _game.Settle();
        Assert.DoesNotContain("!", _game.Told());
    }

    [Fact]
    public void The_anvil_is_grey_for_a_piece_that_cant_become_better()
    {
        // The best piece is worked out from the last growth step: the kind of Ruby stays, its
        // rarity and tier are replaced, and ItemId is made from the result. The test so follows
        // the growth table when steps are added.
        EquipmentStep last = Driver.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName).steps[^1];
        int best = (EquipmentKind.Of(Ruby) with { Rarity = last.rarity, Tier = last.tier }).ItemId;
        _game.Give(Ruby, best);
        EquipUI screen = Open();
        Image anvil = screen.mergeButton.Object.Get<Image>();
        // The picture is remembered while the best piece is in hand. What counts is that it
        // changes for a piece that can still grow, whatever the pictures are called.
        Picture? grey = anvil.picture;
        Assert.Equal(best, InHand(screen));
        // The best piece is sorted to the front, so the plain Ruby lies in cell 1.
        Driver.Click(Cell(screen, 1));
        Driver.Run(0.1f);
        Assert.Equal(Ruby, InHand(screen));
        Assert.NotEqual(grey, anvil.picture);
    }

    [Fact]
    public void With_keys_one_press_chooses_a_piece_and_the_next_puts_it_on()
    {
        _game.Give(Ruby, Pearl, Drop);
        EquipUI screen = Open();
        KeyCursor keys = Driver.Find<KeyCursor>();
        Touchable cell = Cell(screen, 1).button;
        // Sixty presses are the limit, so the loop ends even if the cursor does not come to the
        // cell.
        for (int steps = 0; steps < 60 && keys.At != cell; steps++)
            Driver.Press(Key.Tab);
        // Read from the cell instead of being written down, so the test does not depend on which
        // piece is sorted into second place.
        int? chosen = Cell(screen, 1).Equipment?.Data.itemID;
        // He reads what he has led them to.
        Assert.Equal(chosen, InHand(screen));
        Driver.Press(Key.Enter);
        Driver.Run(0.1f);
        // The first Enter leaves the piece in hand and moves the cursor to the equip button. That
        // is why a second Enter, with no Tab between, is enough to wear it.
        Assert.Equal((chosen, screen.equipButton), (InHand(screen), keys.At));
        Driver.Press(Key.Enter);
        Driver.Run(0.1f);
        // Looks through all worn pieces, because the chosen one may belong to any place. The
        // cursor has to return to the cell it came from, or a player with keys would lose his
        // position.
        Assert.Contains(_game.Equipment.EquippedItems.Values, piece => piece.Data.itemID == chosen);
        Assert.Equal(cell, keys.At);
    }

    [Fact]
    public void A_piece_on_its_way_has_arrived_when_the_window_changes()
    {
        _game.Give(Ruby);
        EquipUI screen = Open();
        Driver.Click(screen.equipButton);
        // Short enough to catch the piece in flight. The check after it matters: without it the
        // test would also pass if nothing had flown at all.
        Driver.Run(0.05f);
        Assert.True(screen.coming.IsActive);
        Driver.Game.Screens.Window = new(new(-600, 0), new(1680, 1920));
        Driver.Run(0.05f);
        // The flight is broken off and its picture hidden, yet the ring is in its place, so
        // wearing does not hang on the end of the flight.
        Assert.Equal((false, Ruby), (screen.coming.IsActive, screen.ringSlot.Equipment?.Data.itemID));
    }

    /// <summary>The first one ends far down in the bag, where its picture shrinks to nothing.</summary>
    [Fact]
    public void Each_piece_that_is_taken_off_flies_from_its_place()
    {
        // Forty rarer rings sort ahead of the common one, so there is a long way down to its cell.
        // With a few pieces it would land in sight and the shrinking would not be tested.
        _game.Give([Ruby, Drop, .. Enumerable.Repeat(RareRuby, 40)]).Wear(Ruby, Drop);
        EquipUI screen = Open();
        foreach (EquipmentSlotUI place in (EquipmentSlotUI[])[screen.ringSlot, screen.necklaceSlot])
        {
            Driver.Click(place);
            // Measured before the button is pressed, while the icon still stands in its place.
            Area from = place.iconImage.Object.Need<Box>().AreaOnCanvas;
            Driver.Click(screen.unequipButton);
            // No time has passed since the press, so this is the start of the flight. For an icon
            // 100 wide, the middle may be up to 50 away and the width may be 50 to 100.
            Area flying = screen.going.Object.Need<Box>().AreaOnCanvas;
            Assert.InRange(Vector2.Distance(from.Middle, flying.Middle), 0, from.Size.X / 2);
            Assert.InRange(flying.Size.X, from.Size.X / 2, from.Size.X);
            // Lets this flight end before the next begins. Both use the same flying picture, so
            // the second round also shows that the size and place left by the first are set anew.
            Driver.Run(0.5f);
        }
    }

    [Fact]
    public void What_differs_from_the_worn_piece_is_seen()
    {
        _game.Give(Ruby, RareRuby).Wear(Ruby);
        EquipUI screen = Open();
        EquipmentPieceView hand = screen.selectionPanel;
        // The worn Ruby gives 1 attack and the rare one 3, hence "+3" with a change of "2".
        Assert.Equal(
            (Ruby, "icons/better", "+3", "Attack", "2"),
            (
                hand.worn.Equipment?.Data.itemID,
                hand.better.picture?.Name,
                hand.lines[0].value.Value,
                hand.lines[0].name.Value,
                hand.lines[0].change.Value
            )
        );
        Assert.Equal("<sprite=icons/swords> +20", screen.gain.Value);
        Driver.Click(screen.equipButton);
        // The swap has put the common Ruby back into the bag, where it is now the one piece and so
        // in cell 0. Compared with the rare ring it gives the same 20 with the sign turned round.
        Driver.Click(Cell(screen, 0));
        Assert.Equal(
            ("icons/worse", true, "<sprite=icons/swords> -20"),
            (hand.better.picture?.Name, hand.better.IsActive, screen.gain.Value)
        );
        // The worn piece itself is in hand now, so there is nothing to compare it with and the
        // arrow, the worn piece and the gain all go.
        Driver.Click(screen.ringSlot);
        Assert.False(hand.better.IsActive || hand.worn.IsActive || screen.gain.IsActive);
        // The screen says what the piece will do in a fight, and a press on the piece tells the rest.
        Assert.StartsWith("<sprite=icons/lock> Epic: ", screen.effect.Value);
        Driver.Click(hand.chosen);
        Driver.Run(0.5f);
        Assert.True(Popups.Get<ItemInfoPopup>().IsOpen);
    }

    [Fact]
    public void A_worse_piece_is_put_on_only_by_the_other_button()
    {
        _game.Give(EpicRuby, RareRuby).Wear(EpicRuby);
        EquipUI screen = Open();
        // The bag holds nothing better than the worn ring, so the screen opens with the worn one
        // in hand and offers to take it off.
        Assert.Equal((EpicRuby, true), (InHand(screen), screen.unequipButton.IsActive));
        Driver.Click(Cell(screen, 0));
        Assert.Equal(
            (RareRuby, false, true),
            (InHand(screen), screen.equipButton.IsActive, screen.equipWorseButton.IsActive)
        );
        Driver.Click(screen.equipWorseButton);
        Assert.Equal(RareRuby, screen.ringSlot.Equipment?.Data.itemID);
        // The piece in hand is picked when the screen opens, so it is closed and left half a
        // second before the bag is changed for the last check.
        screen.Close();
        Driver.Run(0.5f);
        _game.Wear(EpicRuby);
        // The ring comes first in the bag, and the necklace makes him stronger.
        _game.Give(Drop);
        Assert.Equal((Drop, true), (InHand(Open()), screen.equipButton.IsActive));
    }

    [Fact]
    public void What_is_new_has_its_dot_until_it_is_touched()
    {
        // Starts from a cleared mark, so the check after Open depends on nothing that was there
        // before Give.
        Save.ClearPendingEquipmentInventoryPin();
        _game.Give(Ruby, Pearl, Drop);
        EquipUI screen = Open();
        Assert.False(Save.HasPendingEquipmentInventoryPin());
        // The first one was looked at when it came into the hand.
        Assert.Equal([false, true, true], News());
        Driver.Click(Cell(screen, 1));
        Assert.Equal([false, false, true], News());
        _game.Give(Gem);
        // One dot was left and the Gem brings a second. They are counted, not listed, because the
        // Gem may be sorted into any cell.
        Assert.Equal(2, News().Count(static isNew => isNew));
        screen.Close();
        Driver.Run(0.5f);
        // Two dots were still on when the screen closed. Opening it again takes them away, though
        // their cells were not touched.
        Open();
        Assert.DoesNotContain(true, News());

        // Stops at the number of pieces in the bag, as the row goes on with empty cells. It reads
        // the screen from the first Open, also after the second.
        List<bool> News() =>
            [.. Enumerable.Range(0, _game.Equipment.Inventory.Count).Select(cell => Cell(screen, cell).pinObject.IsOn)];
    }

    [Fact]
    public void Filters_dim_and_sort_and_never_hide()
    {
        _game.Give(Ruby, Pearl, RareRuby, Drop, Ruby, Gem);
        EquipUI screen = Open();
        Assert.Equal(
            "RareRubyRing CommonDropNecklace CommonGemBracelet CommonPearlEarring CommonRubyRing CommonRubyRing",
            Shown(screen)
        );
        // The two common rings have the same name and differ by InstanceID alone. Their order is
        // kept here to prove at the end that taking the filters off brings back exactly the first
        // order.
        string twins = Names(4, 5);
        // The buttons are found by enum value, so their order in the layout has to be that of
        // EquipmentType, and further down that of ItemRarity. Names in brackets are dimmed cells.
        Press(screen.filters.filterTypeButton, screen.filters.typeFilter.types[(int)EquipmentType.Earring]);
        Assert.Equal(
            (
                "CommonPearlEarring (RareRubyRing) (CommonDropNecklace) (CommonGemBracelet) (CommonRubyRing) "
                    + "(CommonRubyRing)",
                Pearl
            ),
            (Shown(screen), InHand(screen))
        );
        // Two filters work together, and only once they are applied.
        Press(screen.filters.filterRarityButton, screen.filters.inventoryFilter.rarityButtons[(int)ItemRarity.Common]);
        // Escape may close the rarity filter but not the equipment screen under it.
        Driver.Press(Key.Escape);
        Assert.True(screen.IsOpen);
        Press(screen.filters.filterRarityButton, screen.filters.inventoryFilter.applyButton);
        Assert.StartsWith("CommonPearlEarring (RareRubyRing)", Shown(screen), StringComparison.Ordinal);
        Press(
            screen.filters.filterRarityButton,
            screen.filters.inventoryFilter.latestOrderButton,
            screen.filters.inventoryFilter.rarityButtons[(int)ItemRarity.Rare],
            screen.filters.inventoryFilter.applyButton,
            screen.filters.filterTypeButton,
            screen.filters.typeFilter.types[(int)EquipmentType.Ring]
        );
        // Pieces were given as Ruby, Pearl, RareRuby, Drop, Ruby, Gem. The one rare ring fits both
        // filters and leads. The dimmed rest runs from the latest back: Gem, Ruby, Drop.
        Assert.StartsWith(
            "RareRubyRing (CommonGemBracelet) (CommonRubyRing) (CommonDropNecklace)",
            Shown(screen),
            StringComparison.Ordinal
        );
        // An empty place shows what fits there.
        Driver.Click(screen.braceletSlot);
        Assert.Equal(Gem, InHand(screen));
        Press(screen.filters.filterAllButton);
        Assert.Equal(twins, Names(4, 5));

        string Names(params int[] cells) =>
            string.Join(' ', cells.Select(cell => Cell(screen, cell).Equipment?.InstanceID));
    }

    [Fact]
    public void Protecting_asks_once_and_shows_what_the_server_has()
    {
        _game.Give(Ruby);
        EquipUI screen = Open();
        // Holds the answer back for half a second, so that the next check sees what the screen
        // shows while it is still waiting.
        Driver.Server.DelaySeconds = 0.5;
        Driver.Click(screen.protectButton);
        Assert.Equal(
            (true, false, "icons/keep"),
            (
                Cell(screen, 0).protectObject.IsOn,
                screen.protectButton.isPressable,
                screen.protectButtonImage.picture?.Name
            )
        );
        // A press while the first is under way must be ignored. If it counted, it would take the
        // protection off again and the check after the wait would fail.
        Driver.Click(screen.protectButton);
        Driver.StepUntil(() => screen.protectButton.isPressable, maxSeconds: 10);
        Assert.True(Cell(screen, 0).protectObject.IsOn);
        // The cell is protected, so this press asks to end that. With the server cut off the
        // request fails, and the lock must be there once the button can be pressed again. The long
        // limit leaves time for the attempt to fail.
        Driver.Server.IsCut = true;
        Driver.Click(screen.protectButton);
        Driver.StepUntil(() => screen.protectButton.isPressable, maxSeconds: 60);
        Assert.True(Cell(screen, 0).protectObject.IsOn);
    }

    [Fact]
    public void With_nothing_to_wear_there_are_a_hundred_empty_places()
    {
        EquipUI screen = Open();
        Assert.Equal(
            ("Gear (0)", 100, false, false),
            (
                screen.titleText.Value,
                screen.slotContainer.Count,
                screen.selectionPanel.Object.IsOn,
                screen.totals.Object.IsOn
            )
        );
        Assert.False(screen.TryEquipSelectedItemForTutorial());
        // Given while the screen is open: the same call that has just found nothing must now find
        // the ring without a new opening.
        _game.Give(Ruby);
        Assert.True(screen.TryEquipSelectedItemForTutorial());
        Assert.Equal("+1 +3.0%", string.Join(' ', screen.totals.attack.Value, screen.totals.criticalDamage.Value));
    }

    [Fact]
    public void Held_a_piece_tells_all_and_can_be_worn_there()
    {
        _game.Give(RareRuby);
        EquipUI screen = Open();
        // Held for 0.6 seconds, which is long enough to count as a hold and open the details.
        Driver.Tap(Driver.PlaceOf(Cell(screen, 0)), 0.6f);
        ItemInfoPopup details = Popups.Get<ItemInfoPopup>();
        Driver.Run(0.4f);
        Assert.Equal(
            ("Ruby Ring", "Rare", "+7.5%"),
            (details.itemNameText.Value, details.itemRarity.text.Value, details.stats[1].value.Value)
        );
        // A rare ring has its first extra open. The third stays covered and names Epic as the
        // rarity that opens it.
        Assert.Equal(
            ("Health +5%", false, "Epic", true),
            (
                details.subOptions[0].text.Value,
                details.subOptions[0].cover.IsOn,
                details.subOptions[2].unlockedBy.text.Value,
                details.subOptions[2].cover.IsOn
            )
        );
        Driver.Click(details.equipButton);
        Driver.Run(0.5f);
        Assert.Equal((false, RareRuby), (details.IsOpen, screen.ringSlot.Equipment?.Data.itemID));
    }

    /// <summary>A summon shows what it has brought, and nothing can be put on there.</summary>
    [Fact]
    public void The_picture_among_the_details_only_shows_the_piece()
    {
        _game.Give(Ruby);
        // Opened directly from the popup manager, with false as the last argument. The details
        // then come without a button to equip.
        Driver.Find<PopupCanvasManager>().OpenEquipmentInfoPopup(_game.Equipment.Inventory[0], default, false);
        Driver.Run(0.5f);
        ItemInfoPopup details = Popups.Get<ItemInfoPopup>();
        // The same hold that opens the details from a cell is tried on the picture inside them,
        // and must leave them open as they are.
        Driver.Tap(Driver.PlaceOf(details.slot), 0.6f);
        Assert.Equal((true, false), (details.IsOpen, details.equipButton.IsActive));
    }

    /// <summary>
    /// Order matters to the callers: a filter's own button comes first and opens the list in which
    /// the following ones lie.
    /// </summary>
    void Press(params ReadOnlySpan<Button> buttons)
    {
        foreach (Button button in buttons)
            Driver.Click(button);
    }

    /// <summary>
    /// Half a second of game time lets the window open fully before anything in it is read or
    /// pressed. Tests also use it to open the screen again.
    /// </summary>
    EquipUI Open()
    {
        Driver.Find<PopupCanvasManager>().OpenEquipment();
        Driver.Run(0.5f);
        return Popups.Get<EquipUI>();
    }

    /// <summary>
    /// Counts from 0 in the order shown, which follows sorting and filters and not the order of
    /// Give.
    /// </summary>
    EquipmentSlotUI Cell(EquipUI screen, int number) => Driver.RowOf<EquipmentSlotUI>(screen.slotContainer, number);

    /// <summary>
    /// Lists the cells in the order shown, as many as the bag has pieces, and puts a name in
    /// brackets when its icon is partly transparent. A dimmed Pearl reads "(CommonPearlEarring)".
    /// </summary>
    string Shown(EquipUI screen) =>
        string.Join(
            ' ',
            Enumerable
                .Range(0, _game.Equipment.Inventory.Count)
                .Select(number => Cell(screen, number))
                .Select(static cell =>
                    cell.iconImage.tint.A < 1 ? $"({cell.Equipment?.Data.Name})" : cell.Equipment?.Data.Name
                )
        );

    /// <summary>
    /// Gives null while the panel is hidden, so a piece left over in it does not pass as chosen.
    /// </summary>
    static int? InHand(EquipUI screen) =>
        screen.selectionPanel.IsActive ? screen.selectionPanel.chosen.Equipment?.Data.itemID : null;

    /// <summary>
    /// The text as it stands at this moment. While the number runs it lags behind Power.
    /// </summary>
    static string Number(EquipUI screen) => screen.Object.GetInChildren<CombatPowerCount>().combatPowerText.Value;
}
