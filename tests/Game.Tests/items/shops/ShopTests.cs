/*
 * Plays visits to a merchant's shop through simulated clicks, taps and keys, then checks gold,
 * goods, speech and the key cursor. Each test starts with Visit, which builds a shop room, may
 * store a prepared stock, enters, and calls Touch to open the popup. From there the tests read the
 * popup through the Shop property and compare snapshots made by Goods, while Buy does the two
 * clicks of a purchase. The Run calls between inputs are part of what is tested, because a click
 * that follows too soon on another doesn't count. Whatever has to shape the goods must therefore
 * reach Visit as a delegate, which runs before the room is entered.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ShopTests
{
    /// <summary>The last place on the counter, where a blessing lies.</summary>
    const int Blessing = 4;

    /// <summary>
    /// Gold that one press of rerollGoldButton takes. The tests subtract it, or start with one
    /// less, so it has to agree with the price in the game.
    /// </summary>
    const int NewGoodsPrice = 5;

    /// <summary>
    /// The first click chooses a good and the second pays for it, if enough time lies between them.
    /// The same button is clicked four times here, and gold may fall at the third click alone.
    /// </summary>
    [Fact]
    public void The_second_tap_on_a_good_buys_it_but_a_double_click_does_not()
    {
        using RunRoom room = Visit(gold: 50);
        string goods = Goods();
        int place = FirstThing(),
            price = Price(place);
        ShopSlotUI slot = Shop.shopSlots[place];
        room.Driver.Click(slot.purchaseButton);
        // Choosing lights the rays and leaves the gold at 50.
        Assert.Equal((50, true), (room.Save.Runtime.inventory.gold, slot.rays.IsActive));
        Assert.Equal(
            (slot.itemNameLocalizer.Value, $"구매 <sprite=icons/coin> {price}"),
            (Shop.chatBallonNameText.Value, Shop.buy.Object.GetInChildren<Text>().Value)
        );
        // Nobody has read yet what he would buy.
        room.Driver.Click(slot.purchaseButton);
        // No time has passed since the first click, so this one was ignored.
        Assert.Equal(50, room.Save.Runtime.inventory.gold);
        room.Driver.Run(0.5f);
        room.Driver.Click(slot.purchaseButton);
        Assert.Equal((50 - price, false), (room.Save.Runtime.inventory.gold, slot.goods.IsActive));
        Assert.Equal(1, AchievementManager.Instance.GetTotalProgress(AchievementTriggerType.TradeWithStra));
        // The place is empty by now, and a click on it must not charge a second time.
        room.Driver.Click(slot.purchaseButton);
        Assert.Equal(50 - price, room.Save.Runtime.inventory.gold);
        Assert.NotEqual(goods, Goods());
    }

    [Fact]
    public void New_goods_are_free_once_then_cost_gold_and_the_next_game_finds_them()
    {
        // Declared outside the block because the disk must outlive the first room, from which the
        // second game is loaded.
        IFiles disk;
        string left;
        using (RunRoom room = Visit(gold: 50))
        {
            int place = FirstThing(),
                gold = 50 - Price(place);
            // Empties one place, so that the free change can be seen to fill it again.
            Buy(room, place);
            Assert.False(Shop.shopSlots[place].goods.IsActive);
            room.Driver.Run(0.5f);
            room.Driver.Click(Shop.rerollAdFreeButton);
            // The free change leaves the gold as it was after the purchase.
            Assert.Equal((gold, true), (room.Save.Runtime.inventory.gold, Shop.shopSlots[place].goods.IsActive));
            room.Driver.Run(0.5f);
            // The second click comes too soon to count.
            for (int click = 0; click < 2; click++)
                room.Driver.Click(Shop.rerollGoldButton);
            // Two clicks came without time between them, yet 5 gold is gone and not 10.
            Assert.Equal(gold - NewGoodsPrice, room.Save.Runtime.inventory.gold);
            left = Goods();
            // Saving has to be finished before the disk is handed on, or the next game might not
            // find these goods.
            room.Driver.FinishSaving();
            disk = room.Disk;
        }
        using RunRoom next = Visit(disk: disk);
        // The free change stays used up in the loaded game, so the button that costs gold stands
        // there from the start.
        Assert.Equal((left, false, true), (Goods(), Shop.rerollAdFreeButton.IsActive, Shop.rerollGoldButton.IsActive));
    }

    /// <summary>After a purchase, a greeting might speak of gold that is gone.</summary>
    [Fact]
    public void The_merchant_greets_once_in_a_room_and_not_again_after_a_purchase()
    {
        using RunRoom room = Visit(gold: 50);
        string greeting = Shop.chatBallonText.Value;
        ComeBack();
        // Opening the shop again in the same room repeats the greeting and leaves the count of
        // visits at 1.
        Assert.Equal((greeting, 1), (Shop.chatBallonText.Value, room.Save.Local.metPeople["zeriz"].visits));
        room.Driver.Run(0.5f);
        Buy(room, FirstThing());
        ComeBack();
        Assert.NotEqual(greeting, Shop.chatBallonText.Value);

        void ComeBack()
        {
            Shop.Close();
            room.Driver.Run(1);
            Touch(room);
        }
    }

    [Fact]
    public void Gold_that_still_flies_to_the_hero_can_be_spent()
    {
        using RunRoom room = Visit(gold: 0);
        // Visit leaves the shop open, so it is closed before anything is dropped.
        room.Driver.Press(Key.Escape);
        room.Driver.Run(1);
        Item coin = room.Driver.Content.Get<Item>("GoldCoin");
        ItemEntity.Drop(coin, room.Room, new(7, 7, 0), "coin");
        // Behind the shop he wouldn't see what he has found.
        ItemEntity gem = ItemEntity.Drop(room.Driver.Content.Get<Item>("StarGem"), room.Room, new(7, 7, 0), "gem");
        room.Driver.Step();
        // One step is too short for the coin to arrive. This shows that the gold checked below
        // came in while the shop was being opened.
        Assert.Equal(0, ItemManager.Instance.Gold);
        Touch(room);
        Assert.Equal(((CurrencyItem)coin).gold, ItemManager.Instance.Gold);
        // The coin has been taken in and is no longer tracked, while the gem still lies in the
        // room.
        Assert.Equal([gem], room.Room.SpawnedTrackedItems);
    }

    [Fact]
    public void Without_enough_gold_there_are_no_new_goods()
    {
        using RunRoom room = Visit(gold: NewGoodsPrice - 1);
        room.Driver.Run(0.5f);
        // Uses up the free change, since the button that costs gold takes its place afterwards.
        room.Driver.Click(Shop.rerollAdFreeButton);
        room.Driver.Run(0.5f);
        string goods = Goods();
        ButtonFace face = Shop.rerollGoldButton.Object.Get<ButtonFace>();
        // With 4 gold the button shows that it will refuse before anyone presses it.
        Assert.True(face.OnlyRefuses);
        room.Driver.Click(Shop.rerollGoldButton);
        Assert.Equal(
            (NewGoodsPrice - 1, goods, "골드가 모자라네. 조금 더 모아서 와!"),
            (room.Save.Runtime.inventory.gold, Goods(), Shop.chatBallonText.Value)
        );
        // The fifth coin is enough, and the button follows at once, without the shop being opened
        // again.
        ItemManager.Instance.AddGold(1);
        Assert.False(face.OnlyRefuses);
    }

    /// <summary>The button for new goods lies where the one that lays something back was.</summary>
    [Fact]
    public void Whoever_lays_something_back_spends_nothing_and_whoever_lacks_the_gold_sees_it_before()
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        room.Driver.Run(0.5f);
        room.Driver.Click(Shop.rerollAdFreeButton);
        string goods = Goods();
        // Any good will do, a blessing too, because none is bought in this test.
        int place = Array.FindIndex(Shop.shopSlots, slot => slot.goods.IsActive);
        Choose();
        Assert.False(Shop.buy.Object.Get<ButtonFace>().OnlyRefuses);
        // Read while the button is shown. The first tap lays the good back, and the second then
        // falls on the button for new goods, which must not take it as a press.
        Vector2 where = Shop.cancel.Object.Get<Box>().AreaOnCanvas.Middle;
        room.Driver.Tap(where);
        room.Driver.Tap(where);
        Assert.Equal((50, goods, true), (room.Save.Runtime.inventory.gold, Goods(), Shop.rerollGoldButton.IsActive));
        // Set while nothing is chosen. The good is then chosen again, so that the buying button is
        // shown with the empty purse.
        room.Save.Runtime.inventory.gold = 0;
        Choose();
        Assert.True(Shop.buy.Object.Get<ButtonFace>().OnlyRefuses);
        room.Driver.Click(Shop.buy);
        Assert.Equal("골드가 모자라네. 조금 더 모아서 와!", Shop.chatBallonText.Value);
        // Escape takes the same way.
        foreach (bool isChosen in (bool[])[true, false])
        {
            // In the first round a good is chosen, and Escape lays it back while the shop stays
            // open. In the second nothing is chosen, so the same key closes the shop.
            Assert.Equal((isChosen, true), (Shop.buy.IsActive, Shop.IsOpen));
            room.Driver.Press(Key.Escape);
            room.Driver.Run(0.1f);
        }
        Assert.False(Shop.IsOpen);

        void Choose()
        {
            // Waiting before and after keeps this click from counting as half of a double click
            // with its neighbours.
            room.Driver.Run(0.5f);
            room.Driver.Click(Shop.shopSlots[place].purchaseButton);
            room.Driver.Run(0.5f);
        }
    }

    /// <summary>The player wants to leave, and has just touched one of her goods.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void The_buttons_to_leave_and_for_new_goods_are_never_replaced_by_the_one_that_buys(int width, int height)
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        room.Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        room.Driver.Run(0.5f);
        // Taken before a good is chosen, because the test compares where these buttons were with
        // where the buying button appears.
        Area leave = ElementsInReach.AreaOf(Shop.closeButton!),
            reroll = ElementsInReach.AreaOf(Shop.rerollAdFreeButton);
        room.Driver.Click(Shop.shopSlots[Blessing].purchaseButton);
        Area buy = ElementsInReach.AreaOf(Shop.buy);
        Assert.Equal((true, false, false), (Shop.buy.IsActive, buy.Touches(leave), buy.Touches(reroll)));
        for (int tap = 0; tap < 2; tap++)
            room.Driver.Tap(leave.Middle);
        // Two quick taps where the way out was lay the good back, but neither buy it nor close the
        // shop.
        Assert.Equal((50, true, false), (room.Save.Runtime.inventory.gold, Shop.IsOpen, Shop.buy.IsActive));
        room.Driver.Click(Shop.shopSlots[Blessing].purchaseButton);
        // The first key shows the frame, and the next one lays back.
        for (int press = 0; press < 2; press++)
        {
            room.Driver.Run(0.6f);
            // While At is null no place has the frame yet, so the place where keys would begin is
            // checked instead. Neither may be the buying button, or Enter would pay.
            Assert.NotEqual(Shop.buy, KeyCursor.Instance.At ?? KeyCursor.Instance.Offered);
            room.Driver.Press(Key.Enter);
        }
        Assert.Equal((50, true), (room.Save.Runtime.inventory.gold, Shop.IsOpen));
    }

    /// <summary>
    /// From the way out the next step would lead to new goods, and Enter would change all that lie there.
    /// </summary>
    [Fact]
    public void After_a_purchase_keys_stay_where_it_lay()
    {
        using RunRoom room = Visit(gold: 500, Offer("long-sword", 13));
        room.Driver.Run(0.5f);
        // The prepared stock holds a single blessing, so the goods are changed to get something
        // else to buy.
        room.Driver.Click(Shop.rerollAdFreeButton);
        room.Driver.Run(0.5f);
        // A blessing would open the board.
        int place = Array.FindIndex(Shop.shopSlots, static slot =>
            slot.goods.IsActive && slot != Shop.shopSlots[Blessing]
        );
        // The first key merely shows the frame. It is spent here so that the Enter presses below
        // act on the offered place.
        room.Driver.Press(Key.Right);
        KeyCursor.Instance.Offer(Shop.shopSlots[place].purchaseButton);
        // The first Enter chooses the good and the second pays, with enough time between them for
        // both to count.
        for (int press = 0; press < 2; press++)
        {
            room.Driver.Press(Key.Enter);
            room.Driver.Run(0.6f);
        }
        // The good is gone, but the frame stays on its empty place instead of jumping to another
        // button.
        Assert.Equal(
            (false, Shop.shopSlots[place].purchaseButton),
            (Shop.shopSlots[place].goods.IsActive, KeyCursor.Instance.At)
        );
        // Nothing is left there to pay for.
        int gold = room.Save.Runtime.inventory.gold;
        room.Driver.Press(Key.Enter);
        room.Driver.Run(0.6f);
        Assert.Equal((gold, false), (room.Save.Runtime.inventory.gold, Shop.buy.IsActive));
    }

    /// <summary>
    /// The player has come by keys, walks on to the second good, and confirms without having looked where they begin.
    /// </summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void Keys_begin_at_the_goods_and_not_at_the_button_that_changes_them(int width, int height)
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        room.Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        string goods = Goods();
        room.Driver.Run(0.6f);
        foreach (Key key in (Key[])[Key.Right, Key.Enter])
        {
            room.Driver.Press(key);
            room.Driver.Run(0.6f);
        }
        // Had the keys begun at the button for new goods, Enter would have changed them. Instead
        // the goods are the same, one is chosen, and nothing is paid.
        Assert.Equal((goods, true, 50), (Goods(), Shop.buy.IsActive, room.Save.Runtime.inventory.gold));
    }

    /// <summary>Enter would change all goods there.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void One_step_too_many_among_the_goods_leads_to_the_way_out(int width, int height)
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        room.Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        room.Driver.Press(Key.Right);
        HashSet<Touchable> reached = [];
        foreach (ShopSlotUI slot in Shop.shopSlots)
        foreach (Key way in (Key[])[Key.Left, Key.Right, Key.Down])
        {
            // Puts the frame back on the good before each key, so every move is a single step from
            // the counter and not a continuation of the last one.
            KeyCursor.Instance.Offer(slot.purchaseButton);
            room.Driver.Press(way);
            reached.Add(KeyCursor.Instance.At);
        }
        Assert.Equal((true, false), (reached.Contains(Shop.closeButton), reached.Contains(Shop.rerollAdFreeButton)));
        // The button for new goods must still be reachable by keys, and the way to it leads over
        // the way out.
        KeyCursor.Instance.Offer(Shop.closeButton);
        room.Driver.Press(Key.Right);
        Assert.Equal(Shop.rerollAdFreeButton, KeyCursor.Instance.At);
        KeyCursor.Instance.Offer(Shop.closeButton);
        room.Driver.Press(Key.Up);
        Assert.Contains(KeyCursor.Instance.At, Shop.shopSlots.Select(static slot => slot.purchaseButton));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Left_and_right_lead_along_the_counter_and_never_out_of_the_shop(int width, int height)
    {
        using RunRoom room = Visit(gold: 50);
        room.Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        room.Driver.Press(Key.Right);
        Button[] counter = [.. Shop.shopSlots.Select(static slot => slot.purchaseButton)];
        KeyCursor.Instance.Offer(counter[0]);
        // Press gives one more result than there are places. With five places that is six: four
        // steps to the last one, then two presses that stay there. It yields lazily, so the keys
        // are pressed while the lists are compared, and the second line starts from the last
        // place.
        Assert.Equal([.. counter[1..], counter[^1], counter[^1]], Press(Key.Right));
        Assert.Equal([.. counter[..^1].Reverse(), counter[0], counter[0]], Press(Key.Left));

        IEnumerable<Touchable?> Press(Key way)
        {
            for (int press = 0; press <= counter.Length; press++)
            {
                room.Driver.Press(way);
                yield return KeyCursor.Instance.At;
            }
        }
    }

    /// <summary>Goods are on sale by chance. Here each chance comes true.</summary>
    [Fact]
    public void What_is_on_sale_costs_less_than_it_is_worth()
    {
        using RunRoom room = Visit(offers: room =>
        {
            // Has to be in place before the room is entered. Returning null makes Visit store no
            // stock, so the shop draws its own goods with this chance.
            room.Driver.Game.Add<IChance>(new FixedChance(0));
            return null;
        });
        Assert.True(room.Room.Records.TryGetZerizShopStock(KeyOf(room), out ZerizShopStockSave? stock));
        ItemDatabase items = room.Driver.Find<DataManager>().ItemDB;
        int[] onSale = [.. Enumerable.Range(0, stock.itemIds.Count).Where(place => stock.discounted[place])];
        // Assert.All passes on an empty list, so without this line the test would prove nothing if
        // no good were on sale.
        Assert.NotEmpty(onSale);
        Assert.All(onSale, place =>
            Assert.Equal(
                MathF.Round(items.GetItemByID(stock.itemIds[place]).basePrice * 0.7f),
                stock.finalPrices[place]
            )
        );
    }

    /// <summary>
    /// Something closes the board, or the game, after the purchase, and before the blessing was laid.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_blessing_that_was_paid_for_is_laid_once(bool endsWithGame)
    {
        using RunRoom first = Visit(gold: 50, Offer("long-sword", 13));
        Buy(first, Blessing);
        // The price is taken at the purchase, before the blessing is laid, and this is why the
        // blessing must not get lost afterwards.
        Assert.Equal(50 - 13, first.Save.Runtime.inventory.gold);
        first.Driver.StepUntil(() => first.Board.IsOpen, 1);
        first.Driver.Run(0.1f);
        Assert.False(Shop.buy.Object.Parent.IsActive);
        // Either the game is saved and loaded again with the blessing still unlaid, or the board
        // is closed by force and play goes on in the same room.
        if (endsWithGame)
            first.Driver.FinishSaving();
        else
            first.Driver.Find<UIManager>().ForceCloseAll();
        RunRoom room = endsWithGame ? Return(first.Disk) : first;
        room.Lay(4);
        room.Driver.FinishSaving();
        // Only a room made by Return is disposed here, as the first one has its own using.
        if (endsWithGame)
            room.Dispose();
        using RunRoom last = Return(room.Disk);
        // Leaves time for the board to open again, which would mean that the blessing is offered
        // twice.
        last.Driver.Run(2);
        Assert.Equal(
            (50 - 13, 1, false),
            (last.Save.Runtime.inventory.gold, last.Hero.currentPlayerBlesses.MyArtifacts.Count, last.Board.IsOpen)
        );

        static RunRoom Return(IFiles disk)
        {
            // Enters the saved room without touching the merchant, so the blessing that is owed
            // has to come from the save and not from the shop.
            var room = new RunRoom(disk, isNew: false, RoomType.Shop);
            room.Enter();
            return room;
        }
    }

    /// <summary>
    /// The factor applies to the stored final price: 13 at 0.8 is 10.4 and shows as 10, and 1 at
    /// 0.8 still shows as 1. At 0.9995 the reduction is too small for a sign. A good on sale says
    /// 30% without karma, and its 9 isn't lowered again, but with a factor of 0.8 the sign says
    /// 20%.
    /// </summary>
    [Theory]
    [InlineData(0.8f, 13, false, "10", "20% OFF")]
    [InlineData(0.8f, 1, true, "1", "20% OFF")]
    [InlineData(0.9995f, 13, false, "13", "")]
    [InlineData(1, 9, true, "9", "30% OFF")]
    public void Karma_lowers_what_the_tags_say(float factor, int price, bool isSale, string shown, string sale)
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", price, isSale), factor);
        ShopSlotUI slot = Shop.shopSlots[Blessing];
        // A hidden sign counts as an empty text, so one comparison covers both whether it is shown
        // and what it says.
        Assert.Equal(
            (shown, sale),
            (
                slot.priceText.Value,
                slot.discountIndicator.IsActive
                    ? BlessingInfoVisController.StripRichText(slot.discountPercentText.Value)
                    : ""
            )
        );
    }

    [Fact]
    public void What_belongs_to_the_account_can_be_bought_as_well()
    {
        using RunRoom room = Visit(gold: 50, _ => new()
            {
                itemIds = [0, 0, 0, 0, (int)ItemIDType.FragmentBronik],
                finalPrices = [0, 0, 0, 0, 9],
                discounted = [false, false, false, false, false],
            });
        Buy(room, Blessing);
        // The fragment is counted in the account's save, while the 9 gold comes out of the current
        // run.
        Assert.Equal((50 - 9, 1), (room.Save.Runtime.inventory.gold, room.Save.Server.fragmentBronik));
    }

    /// <summary>Whoever is hurt wants to know whether a meal is worth its price.</summary>
    [Theory]
    [InlineData(ItemIDType.HealthPotion, "<sprite=icons/heart> 7/{0}  +30%")]
    [InlineData(ItemIDType.HealthPotion, "<sprite=icons/no-healing> 7/{0}  +0%", true)]
    // With some blessings a meal is good for something else.
    [InlineData(ItemIDType.HealthPotion, "<sprite=icons/no-healing> 7/{0}  +0%", true, true)]
    [InlineData(ItemIDType.CrystalShield, "<sprite=icons/shield> +20%")]
    public void She_says_how_much_her_goods_give(
        ItemIDType item,
        string expected,
        bool isHealingForbidden = false,
        bool areMealsCounted = false
    )
    {
        using RunRoom room = Visit(gold: 50, _ => new()
            {
                itemIds = [0, 0, 0, 0, (int)item],
                finalPrices = [0, 0, 0, 0, 9],
                discounted = [false, false, false, false, false],
            });
        if (isHealingForbidden)
            new KarmaNegativeBlockHealingEffect().Apply(room.Hero);
        // An empty handler is enough: as soon as something listens for meals, the merchant no
        // longer warns that they don't heal.
        if (areMealsCounted)
            EventManager.Instance.OnConsumableItemAcquired += static _ => { };
        HealthSystem health = GameManager.Instance.ActivePlayer!.HealthSystem;
        // Fixes the 7 in the expected texts. The maximum is filled in for {0} below, so it needn't
        // be known here.
        health.SetCurrentHealth(7, 0);
        room.Driver.Run(0.5f);
        room.Driver.Click(Shop.shopSlots[Blessing].purchaseButton);
        Assert.Equal(string.Format(expected, health.MaxHp), Shop.chatBallonSubNameText.Value);
        // Compares two truths, so the warning must appear when healing is forbidden and nothing
        // counts meals, and must be missing in the other rows.
        Assert.Equal(
            isHealingForbidden && !areMealsCounted,
            Shop.chatBallonText.Value == Game.Of<Texts>().Get("UI_No_Healing")
        );
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_who_has_a_curse_is_offered_a_potion_against_it(bool isCursed)
    {
        using RunRoom room = Visit(offers: room =>
        {
            room.Driver.Game.Add<IChance>(new FixedChance(0));
            // The curses are set before the room is entered, because the shop's own stock depends
            // on them.
            room.Driver.Find<BingoManager>().Curses.InitializeCursedSlots(isCursed ? [2] : []);
            return null;
        });
        string potion = Game.Of<Texts>().Get("blessing.purification-potion");
        Assert.Equal(
            isCursed,
            Shop.shopSlots.Any(slot => slot.goods.IsActive && slot.itemNameLocalizer.Value == potion)
        );
    }

    [Fact]
    public void What_the_hero_has_found_elsewhere_is_no_longer_there()
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        Assert.True(Shop.shopSlots[Blessing].goods.IsActive);
        room.Driver.Click(Shop.closeButton);
        Bless sword = room.Driver.Content.Get<Bless>("long-sword");
        // A precondition: a blessing that may appear several times could rightly stay on the
        // counter.
        Assert.False(sword.canAppearMultipleTimes);
        // Marked while the shop is closed, as if found elsewhere. Opening the shop again has to
        // notice it.
        room.Driver.Manager<BlessManager>().Offers.MarkAcquired(new(sword, 1));
        Touch(room);
        Assert.False(Shop.shopSlots[Blessing].goods.IsActive);
    }

    [Fact]
    public void A_press_on_a_blessing_chooses_it()
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        ShopSlotUI slot = Shop.shopSlots[Blessing];
        // Clicks the sign of the blessing itself and not purchaseButton, and both have to choose
        // it.
        room.Driver.Click(slot.blessingSlot);
        Assert.Equal((slot.itemNameLocalizer.Value, true), (Shop.chatBallonNameText.Value, Shop.buy.IsActive));
    }

    [Fact]
    public void The_sign_of_a_blessing_turns_only_when_it_first_lies_on_the_counter()
    {
        using RunRoom room = Visit(gold: 50, Offer("lightning-sword", 13));
        List<string?> heard = room.Driver.Listen();
        room.Driver.Run(1);
        Assert.Contains("UI_Toggle", heard);
        // Forgets the sound of the first turn, so that what is heard from here on belongs to the
        // second opening.
        heard.Clear();
        Shop.Close();
        room.Driver.Run(1);
        Touch(room);
        room.Driver.Run(1);
        Assert.DoesNotContain("UI_Toggle", heard);
    }

    [Fact]
    public void A_curse_hides_what_a_blessing_on_the_counter_is()
    {
        using RunRoom room = Visit(gold: 50, Offer("lightning-sword", 13));
        var curse = new KarmaNegativeHideBlessingEffect
        {
            hiddenBlessingSprite = room.Driver.Content.Get<Picture>("icons/hidden"),
        };
        curse.Apply(room.Hero);
        // The shop was already open when the curse was applied, so it is opened again to show its
        // goods under the curse.
        Shop.Close();
        List<string?> heard = room.Driver.Listen();
        Touch(room);
        ShopSlotUI slot = Shop.shopSlots[Blessing];
        string greeting = Shop.chatBallonText.Value;
        room.Driver.Run(2);
        Assert.DoesNotContain("UI_Toggle", heard);
        room.Driver.Click(slot.purchaseButton);
        // Even when chosen, the blessing shows a question mark and the hidden picture, and the
        // merchant keeps to her greeting instead of describing it.
        Assert.Equal(
            ("?", curse.hiddenBlessingSprite, false, greeting),
            (slot.itemNameLocalizer.Value, slot.itemIcon.picture, slot.blessingSlot.IsActive, Shop.chatBallonText.Value)
        );
    }

    /// <summary>Only an ad that was watched to its end brings new goods.</summary>
    [Theory]
    [InlineData("watched", true)]
    [InlineData("failed", false)]
    [InlineData("closed", false)]
    public void The_first_new_goods_can_cost_an_ad(string how, bool areNew)
    {
        using RunRoom room = Visit(gold: 50);
        // Set up after Visit has opened the shop, so the shop is closed and touched again before
        // its ad button is used.
        SlowAds ads = SlowAds.For(room.Driver);
        Shop.Close();
        Touch(room);
        string goods = Goods();
        room.Driver.Run(0.5f);
        room.Driver.Click(Shop.rerollAdButton);
        // While the ad runs the goods stay as they are, and the button can't start a second one.
        Assert.Equal((goods, false), (Goods(), Shop.rerollAdButton.isPressable));
        (
            how switch
            {
                "watched" => ads.Reward,
                "failed" => ads.Failed,
                _ => ads.Closed,
            }
        )?.Invoke();
        // The ad is closed after each outcome, also after a reward or a failure. This must neither
        // undo new goods nor bring any.
        ads.Closed?.Invoke();
        Assert.Equal(
            (areNew, !areNew, areNew),
            (Goods() != goods, Shop.rerollAdButton.IsActive, Shop.rerollGoldButton.IsActive)
        );
    }

    [Fact]
    public void While_an_ad_comes_that_brings_new_goods_nothing_is_paid_for()
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        SlowAds ads = SlowAds.For(room.Driver);
        Shop.Close();
        Touch(room);
        room.Driver.Run(0.5f);
        room.Driver.Click(Shop.rerollAdButton);
        // Both clicks of a purchase are made, but the pending ad could replace the goods, so the
        // second one doesn't pay.
        Buy(room, Blessing);
        Assert.Equal((50, false), (room.Save.Runtime.inventory.gold, room.Board.IsOpen));
        Assert.Equal((true, false), (Shop.buy.IsActive, Shop.buy.isPressable));
        ads.Failed!();
        // The good has stayed chosen, so one click pays as soon as the ad has failed.
        room.Driver.Click(Shop.buy);
        Assert.Equal(50 - 13, room.Save.Runtime.inventory.gold);
    }

    [Fact]
    public void In_another_room_nothing_is_chosen_any_more()
    {
        using RunRoom room = Visit(gold: 50, Offer("long-sword", 13));
        room.Driver.Run(0.5f);
        room.Driver.Click(Shop.shopSlots[Blessing].purchaseButton);
        room.Driver.Run(0.5f);
        // Resets the stock while a good is still chosen. Neither button may then act on that old
        // choice.
        room.Driver.Find<ShopPopupController>().ResetShopInventory(room.Room.roomData);
        room.Driver.Click(Shop.buy);
        room.Driver.Click(Shop.cancel);
        Assert.Equal(50, room.Save.Runtime.inventory.gold);
    }

    /// <summary>
    /// Looked up at each use and not kept, because some tests build a second room with a popup of
    /// its own.
    /// </summary>
    static NPCShopPopupUI Shop => Popups.Get<NPCShopPopupUI>();

    /// <summary>
    /// One entry for each place, in order, with its name and price, or a dash if it is empty, such
    /// as "name:13 - - - -". Two equal strings mean that nothing on the counter has changed.
    /// </summary>
    static string Goods() =>
        string.Join(
            " ",
            Shop.shopSlots.Select(slot =>
                slot.goods.IsActive ? $"{slot.itemNameLocalizer.Value}:{slot.priceText.Value}" : "-"
            )
        );

    /// <summary>The first place with something else than a blessing, which would open the board.</summary>
    static int FirstThing() => Array.FindIndex(Shop.shopSlots, static slot => slot.itemIcon.IsActive);

    /// <summary>
    /// Reads the price as the player sees it. It throws if the tag isn't a plain whole number, or
    /// if the place is the -1 that FirstThing gives when it finds nothing.
    /// </summary>
    static int Price(int place) =>
        int.Parse(Shop.shopSlots[place].priceText.Value, System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>
    /// Chooses, waits long enough for the next click to count, and pays. It doesn't check that the
    /// purchase succeeded, since some tests expect it to be refused.
    /// </summary>
    static void Buy(RunRoom room, int place)
    {
        room.Driver.Click(Shop.shopSlots[place].purchaseButton);
        room.Driver.Run(0.4f);
        room.Driver.Click(Shop.shopSlots[place].purchaseButton);
    }

    /// <summary>A shop that sells nothing but one blessing, in its last place.</summary>
    static Func<RunRoom, ZerizShopStockSave> Offer(string blessing, int price, bool isSale = false) =>
        room =>
        {
            // Runs inside Visit and not when Offer is called, because the blessing comes from the
            // content of a room that doesn't exist before.
            var offered = new BlessInstance(room.Driver.Content.Get<Bless>(blessing), 1);
            return new()
            {
                itemIds = [0, 0, 0, 0, offered.BaseData.itemID],
                finalPrices = [0, 0, 0, 0, price],
                discounted = [false, false, false, false, isSale],
                blessings = [null, null, null, null, BlessSaveDataUtility.FromInstance(offered)],
            };
        };

    static RunRoom Visit(
        int gold = 0,
        Func<RunRoom, ZerizShopStockSave?>? offers = null,
        float karmaFactor = 1,
        IFiles? disk = null
    )
    {
        var room = new RunRoom(disk, type: RoomType.Shop);
        // A loaded game keeps the gold it was saved with, so the gold argument has an effect in
        // new games only.
        if (disk is null)
            room.Save.Runtime.inventory.gold = gold;
        KarmaRuntimeModifiers.Tune(room, run => run.ZerizShopKarmaPriceMultiplier = karmaFactor);
        room.Place<Npc_Zeriz>("zeriz", 4, 2);
        // The stock must be in the records before the room is entered. Without a delegate, or if
        // it returns null, the shop makes its own.
        if (offers?.Invoke(room) is { } stock)
        {
            // Filled in here, so that the delegates needn't know which merchant their stock
            // belongs to.
            stock.objectKey = KeyOf(room);
            room.Room.Records.SaveZerizShopStock(stock, persistImmediately: true);
        }
        room.Enter();
        Touch(room);
        return room;
    }

    /// <summary>
    /// The key under which the merchant's stock is stored. Its position must match the 4, 2 at
    /// which Visit places her, or a prepared stock wouldn't be found.
    /// </summary>
    static string KeyOf(RunRoom room) =>
        RoomRngKeyUtility.BuildSpawnObjectKey(room.Room.roomData, "zeriz_shop", new(4, 2, 0), 0);

    /// <summary>
    /// Waits, presses the key that opens the shop, and gives the popup a second. The check at the
    /// end makes a test stop here, and not at a later and less clear place, if the shop didn't
    /// open.
    /// </summary>
    static void Touch(RunRoom room)
    {
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.W);
        room.Driver.Run(1);
        Assert.True(Shop.IsOpen);
    }
}
