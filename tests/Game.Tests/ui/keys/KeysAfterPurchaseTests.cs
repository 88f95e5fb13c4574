/*
 * Drives the equipment game by the confirming key and checks where the key frame, held by
 * KeyCursor, stands after each press. The constructor waits for play and presses Enter once, so
 * each test starts in a running game. Open supplies a window, the button to buy with and a
 * function that reads the purse anew at each call, which is how the tests notice that a purchase
 * went through. Time passes only when the driver runs or steps, so every wait is spelled out. The
 * remaining tests open the bag, the anvil or the table of stones themselves.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Whoever buys with the confirming key presses it again, and means the same thing.</summary>
public sealed class KeysAfterPurchaseTests : IDisposable
{
    readonly EquipmentGame _game = new(scene: "1.Game");

    public KeysAfterPurchaseTests()
    {
        Driver.WaitForPlay();
        Driver.Press(Key.Enter);
    }

    GameDriver Driver => _game.Driver;
    SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();

    public void Dispose() => _game.Dispose();

    /// <summary>Each purse is enough for two of the first thing, and a little is left for others.</summary>
    [Theory]
    [InlineData("Astra")]
    [InlineData("Hazel")]
    [InlineData("grindstone")]
    public void The_frame_stays_at_what_was_bought_and_one_press_more_does_nothing(string window)
    {
        // Nor must the frame go back to a window below.
        PopupCanvasManager.Instance.OpenEquipment();
        Driver.Run(1);
        // Gives the frame a place in the bag, so that there is something below for it to fall back
        // to once the tested window lies on top.
        KeyCursor.Instance.Offer(Popups.Get<EquipUI>().closeButton!); // Its file names it.
        (PopupUI popup, Button first, Func<int> purse) = Open(window);
        Driver.Run(1);
        KeyCursor keys = KeyCursor.Instance;
        keys.Offer(first);
        // Places are compared rather than buttons, so another button that stands in exactly the
        // same spot after a purchase passes too.
        Area place = ElementsInReach.AreaOf(first);
        for (int purchase = 0; purchase < 2; purchase++)
        {
            Assert.Equal(place, ElementsInReach.AreaOf(keys.At!));
            // A purchase has happened once the purse differs from what it held before. Two presses
            // are allowed for each: if the purse is unchanged after the second, press is 2 and the
            // assertion fails, naming how many were bought until then.
            for (int before = purse(), press = 0; purse() == before; press++)
            {
                Assert.True(press < 2, $"{purchase} were bought.");
                Driver.Press(Key.Enter);
                for (int step = 0; step < Clock.StepsPerSecond; step++)
                {
                    Driver.Step();
                    // Checked at each step of the second after a press, since a frame that jumps
                    // to the way out and back would go unnoticed at the end. While the frame is
                    // nowhere, the button on offer is checked instead.
                    Assert.NotEqual(popup.WayBackForKeys, keys.At ?? keys.Offered);
                }
            }
        }
        Driver.Press(Key.Enter);
        Driver.Run(1);
        Assert.Equal((place, popup), (ElementsInReach.AreaOf(keys.At!), UIManager.Instance.CurrentOpenPopup));
    }

    /// <summary>The mouse has merged or broken something, and keys close what has come of it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void One_confirm_too_many_leaves_neither_the_anvil_nor_the_table_of_stones(bool isAnvil)
    {
        PopupUI screen = isAnvil ? Merge() : Break();
        Driver.Run(2);
        // The mouse did the work, so the presses fall on whatever the result shows. Three of them
        // must still leave the same screen open.
        for (int press = 0; press < 3; press++)
        {
            Driver.Press(Key.Enter);
            Driver.Run(1);
        }
        Assert.Same(screen, UIManager.Instance.CurrentOpenPopup);

        MergeUI Merge()
        {
            _game.Give(EquipmentGame.Ruby, EquipmentGame.Ruby, EquipmentGame.Ruby, EquipmentGame.Pearl);
            // The window opens for the first piece given, a ruby, and autofill has to choose the
            // rest before the merge button is clicked.
            PopupCanvasManager.Instance.OpenMergeUI(_game.Equipment.Inventory[0]);
            Driver.Run(1);
            MergeUI anvil = Popups.Get<MergeUI>();
            Driver.Click(anvil.autoFillButton);
            Driver.Run(0.5f);
            Driver.Click(anvil.topMergeButton);
            return anvil;
        }

        StoneUI Break()
        {
            StoneManager stones = StoneManager.Instance;
            for (int found = 1; found <= 2; found++)
            {
                stones.GrantByItemId(StonePromoteProgress.GetItemIdForRarity(default), rollSubOptions: true);
                // Each stone must have arrived before the next is asked for, so that the count
                // stands at exactly 1 and then 2.
                Driver.StepUntil(() => stones.Inventory.Count == found, maxSeconds: 10);
            }
            PopupCanvasManager.Instance.OpenStoneUI();
            Driver.Run(1);
            StoneUI table = Popups.Get<StoneUI>();
            Driver.Click(table.decomposeButton);
            return table;
        }
    }

    [Fact]
    public void Whoever_puts_pieces_on_by_the_confirming_key_alone_stays_at_the_bag()
    {
        _game.Give(EquipmentGame.Ruby, EquipmentGame.Ruby, EquipmentGame.Pearl);
        PopupCanvasManager.Instance.OpenEquipment();
        Driver.Run(1);
        EquipUI bag = Popups.Get<EquipUI>();
        for (int press = 0; press < 5; press++)
        {
            Driver.Press(Key.Enter);
            Driver.Run(1);
        }
        // The first puts on what the screen has chosen. From then on the player chooses and puts on by turns.
        Assert.Equal((true, true), (bag.IsOpen, KeyCursor.Instance.At?.Object.IsIn(bag.slotContainer.Object)));
    }

    [Fact]
    public void The_frame_stays_also_while_the_server_takes_long_to_answer()
    {
        (_, Button raise, Func<int> purse) = Open("grindstone");
        Driver.Run(1);
        KeyCursor.Instance.Offer(raise);
        Driver.Run(0.5f);
        int before = purse();
        Driver.Server.DelaySeconds = 2;
        Driver.Press(Key.Enter);
        // The answer takes 2 seconds. After 1.5 the purse is still full, and a second later it has
        // shrunk; the frame must be on the button both times.
        Driver.Run(1.5f);
        Assert.Equal((before, raise), (purse(), KeyCursor.Instance.At));
        Driver.Run(1);
        Assert.True(purse() < before);
        Assert.Equal(raise, KeyCursor.Instance.At);
    }

    [Fact]
    public void A_locked_button_keeps_the_frame_and_one_that_goes_never_leaves_it_to_the_way_out()
    {
        (PopupUI popup, Button raise, _) = Open("grindstone");
        Driver.Run(1);
        KeyCursor keys = KeyCursor.Instance;
        keys.Offer(raise);
        Button wayOut = popup.WayBackForKeys!; // Its file names it.
        Area place = ElementsInReach.AreaOf(raise);
        // Moves the way out by the gap between its middle and a point one button height from the
        // middle of the other. With that middle at (100, 200), a height of 40 and the way out at
        // (300, 50), the shift is (-200, 190). It is then the nearest temptation for a frame that
        // looks for a new place.
        wayOut.Object.Need<Box>().Shift +=
            place.Middle + new Vector2(0, place.Size.Y) - ElementsInReach.AreaOf(wayOut).Middle;
        Driver.Run(0.5f);
        Assert.True(wayOut.IsInReach);
        // Locked, the button is still there and keeps the frame. Only when it is switched off must
        // the frame go elsewhere, and then neither to nothing nor to the way out.
        raise.isPressable = false;
        Driver.Run(2);
        Assert.Equal(raise, keys.At);
        raise.Object.IsOn = false;
        Driver.Run(0.1f);
        Assert.False(keys.At is null || keys.At == raise || keys.At == wayOut);
    }

    (PopupUI, Button, Func<int>) Open(string window)
    {
        PopupCanvasManager all = PopupCanvasManager.Instance;
        switch (window)
        {
            case "Astra":
                Give(ItemIDType.StarSeed, 600);
                all.OpenAstraPopup();
                AstraPopupUI plant = Popups.Get<AstraPopupUI>();
                return (plant, plant.controller.attack.gold, () => Save.Server.starSeed);
            case "Hazel":
                KarmaManager karma = KarmaManager.Instance;
                List<StatShopEntry> sold = [.. karma.shopCatalog.statUpgrades.Take(2)];
                foreach (StatShopEntry stat in sold)
                    stat.levelCosts = [1, 1, 9];
                // Must be set before the shop opens, so that it shows these two entries. Of the 4
                // points, two purchases at 1 each leave 2, too few for the 9 that comes next.
                karma.shopCatalog = new() { statUpgrades = sold };
                Save.Runtime.karmaLevelPoints = 4;
                all.OpenKarmaShop();
                KarmaUIController counter = Popups.Get<KarmaShopPopup>().Object.Get<KarmaUIController>();
                return (counter.popup, counter.slots[0].buyButton, () => (int)karma.CurrentKarmaPoints);
            default:
                Give(ItemIDType.Grindstone, 25);
                all.OpenSlotEnforceUI();
                SlotEnforceUI grindstone = Popups.Get<SlotEnforceUI>();
                return (grindstone, grindstone.enforceButton, () => Save.Server.grindstone);
        }
    }

    void Give(ItemIDType coin, int count)
    {
        // Asserted here, so that a refused grant fails at once and not later as a purchase that
        // never comes.
        Assert.True(Driver.Ask(_ => ItemManager.GrantRewardAsync(coin, count, "tryout", null)));
        Driver.TellAll();
    }
}
