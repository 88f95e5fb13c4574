/*
 * Plays the exchange shop from opening a page to the goods on the server. Most tests open the
 * shop, turn to a page, choose an offer and pay in the question popup, with helpers that also let
 * enough game time pass. Others place orders directly or let another screen ask the question. The
 * wall clock is moved to reach a reset or the end of a page, and the server is cut or slowed to
 * see what the game decides by itself. Each test begins with a new account.
 */
using System.Numerics;
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>The exchange shop, for somebody who has 100 of each coin.</summary>
public sealed class ExchangeScreenTests : IDisposable
{
    const string Config = "gameShopGetExchangeShopConfig",
        Fragments = "universal-fragments",
        Shells = "shells",
        Raid = "raid-coins";
    const int Coins = 100;

    /// <summary>
    /// The remaining times in the tests, such as 15 h, are counted from this moment.
    /// </summary>
    readonly WallClock _clock = new(new(2026, 1, 7, 0, 0, 0, TimeSpan.Zero));
    readonly GameDriver _driver;

    public ExchangeScreenTests() => _driver = ExchangeGame.Start(Coins, _clock);

    ShopManager Shop => _driver.Find<ShopManager>();
    /// <summary>
    /// How often the offers have been asked for since the start. Tests compare two readings,
    /// because the start asks as well.
    /// </summary>
    int Asked => _driver.Server.Calls.Count(static call => call.Function == Config);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_offer_takes_a_tap_and_a_number_and_is_the_players()
    {
        ExchangeOffer offer = ExchangeGame.Offer("universal_equipment_ticket");
        ExchangePopupUI shop = Open();
        Assert.Equal(
            (Fragments, "<sprite=icons/universal-fragment> Universal fragments: 100", "Restocks in 15 h"),
            (shop.Selected?.PageId, shop.ownedCurrency.Value, shop.remainTime.Value)
        );
        Assert.Equal([Fragments, Shells, Raid], Tabs(shop));
        // The question begins at 1, so minus is locked while plus is free.
        ExchangeConfirmPopupUI question = Choose(offer.id);
        Assert.Equal(
            (1, false, true),
            (question.Quantity, question.minusButton.isPressable, question.plusButton.isPressable)
        );
        _driver.Click(question.maxButton);
        // 100 coins pay for the whole limit of the day, so here the limit and not the purse sets
        // the maximum.
        Assert.Equal(
            (
                offer.aDay,
                $"Common Gear Ticket x{offer.aDay}",
                $"Trade  <sprite=icons/universal-fragment> {offer.aDay * offer.price}"
            ),
            (question.Quantity, question.titleText.Value, question.confirmLabel.Value)
        );
        _driver.Click(question.minusButton);
        // One less than the limit, which is why the slot says "1 left" after paying.
        int bought = question.Quantity;
        Pay();
        Assert.Equal((false, true), (question.IsOpen, Popups.Get<RewardPopup>().IsOpen));
        Assert.Equal(
            ($"<sprite=icons/universal-fragment> Universal fragments: {Coins - bought * offer.price}", "1 left"),
            (shop.ownedCurrency.Value, Slot(offer.id).remainText.Value)
        );
        _driver.Click(Popups.Get<RewardPopup>().confirmButton);
        // The goods are shown before the server has them, so some time must pass before its save
        // is compared.
        _driver.Run(3);
        Assert.Equal(bought, _driver.Find<SaveLoadDataManager>().Server.equipmentTicketNormal);
    }

    [Fact]
    public void A_press_before_anything_is_offered_buys_nothing()
    {
        // Opened without going through an offer, so the popup has nothing to sell.
        ExchangeConfirmPopupUI question = Popups.Open<ExchangeConfirmPopupUI>();
        _driver.Run(0.6f);
        int presses = 0;
        Button confirm = question.confirmButton.Object.Need<Button>();
        confirm.Clicked += () => presses++;
        confirm.Press();
        _driver.Run(1);
        // Proves that the press has reached the button. Otherwise the checks below would pass
        // without having tested anything.
        Assert.Equal(1, presses);
        Assert.Empty(_driver.Log.Errors);
        Assert.Equal(Coins, ExchangeFunds.Spendable(ItemIDType.UniversalFragment));
    }

    [Fact]
    public void Whoever_has_scrolled_down_stays_there_when_the_offers_come_anew()
    {
        ExchangePopupUI shop = Open();
        shop.offers.MoveTo(new(0, 40));
        // Reads the place back after the move and compares with that, not with the 40 that was
        // asked for.
        float before = shop.offers.content.Shift.Y;
        _driver.Ask(_ => Shop.RefreshExchangeShopConfigAsync(forceRefresh: true));
        _driver.Run(0.2f);
        Assert.Equal(before, shop.offers.content.Shift.Y);
    }

    [Fact]
    public void What_is_too_dear_says_which_coins_are_missing()
    {
        ExchangePopupUI shop = Open();
        Turn(shop, Shells);
        Assert.Equal("7 d 15 h left", shop.remainTime.Value);
        // Clicks the slot itself, because Choose insists on a question, and an offer that is too
        // dear opens the details of the item instead.
        _driver.Click(Slot("shells_skin_ticket"));
        _driver.Run(0.5f);
        Assert.Equal(
            ("You need more shells!", "Skin Ticket"),
            (_driver.Message, Popups.Get<ItemSubPopupUI>().itemNameText.Value)
        );
        _driver.Press(Key.Escape);
        _driver.Run(3);
        // Without a line nobody can say whether the player has more shells by now.
        _driver.Server.IsCut = true;
        _driver.Click(Slot("shells_skin_ticket"));
        _driver.Run(0.5f);
        Assert.Equal("Please check your connection.", _driver.Message);
    }

    /// <summary>The mouse has chosen the offer, so the frame has no place there to return to.</summary>
    [Fact]
    public void One_confirm_too_many_after_a_purchase_neither_leaves_the_exchange_nor_buys_again()
    {
        ExchangePopupUI shop = Open();
        ExchangeSlot offer = Slot("universal_mage");
        ExchangeConfirmPopupUI question = Choose(offer.ExchangeId);
        // The keys lead from wherever the question puts the frame to the confirm button. The next
        // check makes sure that Enter really pays.
        Press(Key.Right);
        Press(Key.Down);
        Assert.Equal(question.confirmButton.Object.Get<Button>(), KeyCursor.Instance.At);
        Press(Key.Enter);
        // The first Enter pays and the second closes what came after it. That leaves the shop on
        // top, with the frame offered the slot that the mouse had chosen.
        Press(Key.Enter);
        Assert.Equal(
            (shop, offer.Object.Get<Button>()),
            (UIManager.Instance.CurrentOpenPopup, KeyCursor.Instance.Offered)
        );
        // Read after the purchase, so any further payment shows as a difference.
        int left = ExchangeFunds.Spendable(ItemIDType.UniversalFragment);
        Press(Key.Enter);
        Press(Key.Enter);
        Assert.Equal(left, ExchangeFunds.Spendable(ItemIDType.UniversalFragment));
        Assert.True(shop.IsOpen);

        void Press(Key key)
        {
            _driver.Press(key);
            _driver.Run(1);
        }
    }

    [Fact]
    public void What_can_be_paid_is_exchanged_also_without_a_line()
    {
        ExchangePopupUI shop = Open();
        Turn(shop, Shells);
        _driver.Server.IsCut = true;
        ExchangeOffer offer = ExchangeGame.Offer("shells_universal_fragment");
        ExchangeConfirmPopupUI question = Choose(offer.id);
        // Whole division: at a price of 30, for example, 100 coins would give 3 and leave 10 over.
        int most = Coins / offer.price;
        Assert.Equal(most, Press(question.maxButton, question));
        Pay();
        Assert.Equal($"<sprite=icons/shell> Shells: {Coins - most * offer.price}", shop.ownedCurrency.Value);
    }

    [Fact]
    public void At_midnight_all_can_be_had_again_also_without_a_line()
    {
        ExchangeOffer offer = ExchangeGame.Offer("universal_equipment_ticket");
        Open();
        // Puts the clock ten seconds before the next reset. The offers were loaded before that,
        // and the line is cut only afterwards.
        _clock.Begin += TimeSpan.FromMilliseconds(
            DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, 0) - DailyResetPolicy.NowUtcMs - 10_000
        );
        _driver.Server.IsCut = true;
        Assert.True(Make(offer.id, offer.aDay));
        Assert.Equal(0, Left());
        // Passes the reset by about two seconds. No server can tell the game, so it has to renew
        // the limit by its own clock.
        _driver.Run(12);
        Assert.Equal(offer.aDay, Left());
        Assert.True(Make(offer.id, 1));
        _driver.Server.IsCut = false;
        _driver.TellAll();
        _driver.Run(3);
        // The orders from both sides of the reset arrive together, and each has to count for its
        // own day. With a limit of 5, the server would hold 6 tickets and 4 would be left.
        Assert.Equal(
            (offer.aDay + 1, offer.aDay - 1),
            (_driver.Find<SaveLoadDataManager>().Server.equipmentTicketNormal, Left())
        );

        int? Left() => Shop.Exchange.Find(offer.id).Value.Cost.Left;
    }

    /// <summary>The server would refuse what he takes beyond the limit, hours after he has seen it as his.</summary>
    [Fact]
    public void Without_a_line_the_limit_of_the_day_also_holds_where_the_clock_of_the_machine_is_wrong()
    {
        ExchangeOffer offer = ExchangeGame.Offer("universal_equipment_ticket");
        Open();
        _driver.Server.IsCut = true;
        // Tells the game that the server's time is two days ahead of its own, as if the machine's
        // clock were wrong. This must not open a second day's limit.
        DailyResetPolicy.ApplyServerHeaders(
            "1:0",
            $"{DailyResetPolicy.NowUtcMs + 2 * DailyResetPolicy.DayMs}",
            BackendEndpoints.Url("any")
        );
        Assert.True(Make(offer.id, offer.aDay));
        Assert.False(Make(offer.id, 1));
    }

    [Fact]
    public void What_is_sold_out_says_so()
    {
        Open();
        // One purchase at the starting number of 1 uses up this offer.
        Choose("universal_advanced_ticket");
        Pay();
        ExchangeSlot ticket = Slot("universal_advanced_ticket");
        Assert.Equal(
            (true, false, false),
            (ticket.soldOut.Object.IsOn, ticket.priceTag.Object.IsOn, ticket.Object.Get<Button>().isPressable)
        );
    }

    [Fact]
    public void Whatever_coin_he_lacks_is_named()
    {
        // Goes through the coin of each page in the content, so a page with a new coin fails here
        // until its texts exist.
        Assert.All(_driver.Content.All<ExchangePage>(), page =>
        {
            ShopManager.HandleExchangeQueueRejected("ERR_INSUFFICIENT_CURRENCY", page.paidWith);
            Assert.StartsWith("You need more ", _driver.Message);
            Assert.NotNull(Game.Of<Texts>().Find($"item-from.{page.paidWith}"));
        });
        // For this item the message shows the icon in place of a name.
        ShopManager.HandleExchangeQueueRejected("ERR_INSUFFICIENT_CURRENCY", ItemIDType.MoonEnergy);
        Assert.Equal("You need more <sprite=icons/moon-energy>!", _driver.Message);
    }

    [Fact]
    public void Whoever_has_spent_the_last_coin_reads_where_more_come_from()
    {
        ExchangePopupUI shop = Open();
        Turn(shop, Raid);
        // The line about where coins come from is hidden as long as some are left.
        Assert.Equal((false, $"{Coins}"), (shop.source.IsActive, Count()));
        // Taken before paying, while that line is still hidden, to see whether showing it pushes
        // the offers down.
        Vector2 place = Place();
        ExchangeConfirmPopupUI question = Choose("raid_crystal_stone");
        // The price divides 100 without a rest, so buying the most leaves exactly 0 coins.
        Assert.Equal(Coins / ExchangeGame.Offer("raid_crystal_stone").price, Press(question.maxButton, question));
        Pay();
        Assert.Equal(
            ("You get these in the Border Blockade.", true, "0"),
            (shop.source.Value, shop.source.IsActive, Count())
        );
        // Or a hand that knows where something lies would buy its neighbour.
        Assert.Equal(place, Place());

        string Count() => Tab(shop, Raid).count.Value;
        static Vector2 Place() => Slot("raid_crystal_stone").Object.Need<Box>().AreaOnCanvas.Middle;
    }

    [Fact]
    public void A_page_that_ends_is_gone_within_a_second_and_the_server_is_asked_once()
    {
        ExchangePopupUI shop = Open();
        _driver.Click(Tab(shop, Shells));
        _driver.Run(1);
        long end = shop.Selected.EffectiveUntilUtcMs;
        Assert.Equal(Shells, shop.Selected.PageId);
        // Half a second before the end. The run of 0.4 seconds below leaves a tenth.
        _clock.Begin += TimeSpan.FromMilliseconds(end - DailyResetPolicy.NowUtcMs - 500);
        // So many days have passed at once that the game reads everything anew. That must be over before the page ends.
        _driver.Run(0.4f);
        // Slowed only now, so that the reading caused by the jump in time isn't delayed as well.
        _driver.Server.DelaySeconds = 2;
        int asked = Asked;
        // The page ended about 1.3 seconds ago, but an answer takes 2. So the tab must have gone,
        // and the first page been selected, without the server.
        _driver.Run(1.4f);
        Assert.Equal([Fragments, Raid], Tabs(shop));
        Assert.Equal(Fragments, shop.Selected.PageId);
        _driver.Run(10);
        // The next page for shells has begun.
        Assert.Equal([Fragments, Shells, Raid], Tabs(shop));
        // The end of the page may cost one question, however many frames pass until its answer
        // comes.
        Assert.Equal(asked + 1, Asked);
    }

    /// <summary>Without a line he would have the goods until the server hears of it, perhaps hours later.</summary>
    [Fact]
    public void Nothing_is_exchanged_once_its_page_has_ended()
    {
        const string Fragment = "shells_universal_fragment";
        ExchangePopupUI shop = Open();
        Turn(shop, Shells);
        // Two seconds before the end. Choosing takes 0.6 of them, so the question opens in time,
        // and the run of three seconds then passes the end while it is open.
        _clock.Begin += TimeSpan.FromMilliseconds(shop.Selected.EffectiveUntilUtcMs - DailyResetPolicy.NowUtcMs - 2000);
        ExchangeConfirmPopupUI question = Choose(Fragment);
        _driver.Server.IsCut = true;
        _driver.Run(3);
        Assert.False(question.IsOpen);
        (_, ExchangeShopItemData cost, ExchangeShopItemData reward) = Shop.Exchange.Find(Fragment).Value;
        // The offer can still be looked up after the end, so it is the order itself that has to be
        // refused.
        Assert.False(_driver.Ask(_ => Shop.Orders.Make(cost, reward, 1)));
    }

    [Fact]
    public void A_page_that_was_asked_for_opens_as_soon_as_it_is_there()
    {
        // The shop and its backend client each remember the offers. Both must forget, or the popup
        // would open with the old ones.
        Shop.Exchange.Forget();
        BackendClients.Shop.InvalidateExchangeShopConfigCache();
        _driver.Server.IsCut = true;
        // Asks for the page of the raid coins, which can't be shown yet. The wish has to outlast
        // the failure and the closing.
        PopupCanvasManager.Instance.OpenExchangeShopPopupForEventCoin("2039", null);
        ExchangePopupUI shop = Popups.Get<ExchangePopupUI>();
        _driver.Run(1);
        Assert.Equal(ListFace.Offline, shop.faces.Shown);
        shop.Close();
        _driver.Run(1);
        _driver.Server.IsCut = false;
        // Open names no page, so only the earlier wish can lead to this one instead of the first.
        Assert.Equal(Raid, Open().Selected?.PageId);
    }

    /// <summary>An event reads the offers before it leads here.</summary>
    [Fact]
    public void Offers_that_are_known_by_now_are_seen_in_place_of_an_old_failure()
    {
        // Both memories are emptied, so that this opening really fails and leaves the offline face
        // behind.
        Shop.Exchange.Forget();
        BackendClients.Shop.InvalidateExchangeShopConfigCache();
        _driver.Server.IsCut = true;
        ExchangePopupUI shop = Open();
        Assert.Equal(ListFace.Offline, shop.faces.Shown);
        shop.Close();
        _driver.Run(1);
        _driver.Server.IsCut = false;
        Assert.True(_driver.Ask(_ => Shop.RefreshExchangeShopConfigAsync(forceRefresh: false)));
        // Open runs first, and shop is the same popup, so its offers are looked at after the new
        // opening.
        Assert.Equal((ListFace.None, true), (Open().faces.Shown, shop.offers.IsActive));
    }

    [Fact]
    public void A_page_may_stand_below_another_one()
    {
        // Has to hang below the popup before it is opened, since the tabs are made from what is
        // found then.
        new SceneObject("extra", Popups.Get<ExchangePopupUI>().Object).Add(
            new ExchangeExtraPage
            {
                page = Raid,
                below = Fragments,
                title = _driver.Content.Get<TextRecord>("UI_BoundaryBlockadeBattle"),
            }
        );
        ExchangePopupUI shop = Open();
        // The raid page has lost its own tab and stands in a titled section of the first page.
        Assert.Equal([Fragments, Shells], Tabs(shop));
        Assert.Equal("Border Blockade", Slot("raid_crystal_stone").Object.GetInParents<ExchangeSection>()?.title.Value);
        Turn(shop, Shells);
        Assert.DoesNotContain(Slots(), static slot => slot.ExchangeId == "raid_crystal_stone");
    }

    /// <summary>Another screen sells something, and the popup asks how many.</summary>
    [Theory]
    [InlineData(50, 120, 3, 3, 2)]
    [InlineData(30, 100, 2, 9, 2)]
    [InlineData(10, 100, 9, 0, 1)]
    [InlineData(50, 49, 3, 3, 0)]
    [InlineData(50, 100, 0, 3, 0)]
    public void Nobody_can_choose_more_than_he_can_have(int price, int owned, int left, int most, int expected)
    {
        // The number is the least of owned / price, left and most, where most counts as at least
        // 1. So 120 / 50 gives 2, 100 / 30 gives 3 but only 2 are left, and a most of 0 still
        // allows 1. With 49 coins at a price of 50, or with none left, nothing can be bought.
        int bought = 0;
        ExchangeConfirmPopupUI question = AskDirectly(
            count =>
            {
                bought = count;
                return Task.FromResult(true);
            },
            price,
            owned,
            left,
            most
        );
        // If not even one can be had, the question doesn't open at all.
        Assert.Equal((expected > 0, expected > 0), (question.IsOpen, question.IsDirectPurchase));
        if (expected == 0)
            return;
        Press(question.maxButton, question);
        _driver.Click(question.confirmButton);
        // No time passes after the click, so the payment has to start within it.
        Assert.Equal(expected, bought);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_purchase_is_paid_once_and_the_question_stays_only_if_it_fails(bool succeeds)
    {
        int purchases = 0;
        ExchangeConfirmPopupUI question = AskDirectly(async _ =>
        {
            purchases++;
            // Waits on the clock of the game, so the payment lasts one second of played time and
            // the runs below can stop in its middle.
            await Task.Delay(TimeSpan.FromSeconds(1), _driver.Game.Clock);
            return succeeds;
        });
        _driver.Click(question.confirmButton);
        _driver.Run(0.5f);
        // A number that changes refreshes the popup, but the button stays locked.
        _driver.Find<ItemManager>().NotifyItemCountChanged(ItemIDType.StarGem, 1);
        Assert.Equal(
            (true, true, false),
            (question.IsOpen, question.confirmButton.IsWaiting, question.confirmButton.label.Object.IsOn)
        );
        _driver.Click(question.confirmButton);
        // Two seconds after the first click, the payment is over. The second click fell into it
        // and must not have started another.
        _driver.Run(1.5f);
        Assert.Equal((1, !succeeds), (purchases, question.IsOpen));
        if (succeeds)
            return;
        // After a failure the button is free again, and the same question can be used for a new
        // try.
        _driver.Click(question.confirmButton);
        Assert.Equal(2, purchases);
    }

    [Fact]
    public void Who_buys_on_while_the_last_purchase_is_being_paid_is_told_to_wait()
    {
        // Stays open until the test completes it, so the payment lasts beyond the closing of the
        // question.
        var paid = new TaskCompletionSource<bool>();
        ExchangeConfirmPopupUI question = AskDirectly(_ => paid.Task);
        _driver.Click(question.confirmButton);
        question.Close();
        _driver.Run(1);
        AskDirectly(_ => paid.Task);
        // Closing the question doesn't end the payment, so a new one is refused with a message.
        Assert.Equal((false, "Contacting the server..."), (question.IsOpen, _driver.Message));
        paid.SetResult(true);
        // Gives the popup time to notice that the payment has ended. Only then may the next
        // question open.
        _driver.Run(0.1f);
        AskDirectly(_ => paid.Task);
        Assert.True(question.IsOpen);
    }

    /// <summary>Lets another screen sell acceleration tickets for gems.</summary>
    /// <param name="pay">Gets the chosen number, and answers whether the purchase has succeeded.</param>
    ExchangeConfirmPopupUI AskDirectly(
        Func<int, Task<bool>> pay,
        int price = 50,
        int owned = 100,
        int left = 3,
        int most = int.MaxValue
    )
    {
        // With the default numbers two can be bought, since 100 / 50 is below the 3 that are left.
        ItemDatabase items = _driver.Find<DataManager>().ItemDB;
        PopupCanvasManager.Instance.OpenExchangeConfirmPopupForDirectPurchase(
            items.GetItemByID((int)ItemIDType.StarGem),
            items.GetItemByID((int)ItemIDType.AccelerationTicket),
            price,
            owned,
            left,
            pay,
            maxSelectableQuantity: most
        );
        _driver.Run(0.6f);
        // Returned even if the question was refused, so callers that expect a refusal check
        // whether it is open.
        return Popups.Get<ExchangeConfirmPopupUI>();
    }

    ExchangePopupUI Open()
    {
        PopupCanvasManager.Instance.OpenExchangeShopPopup();
        // Lets the popup open and the answer come, or the failure if the line is cut.
        _driver.Run(1);
        return Popups.Get<ExchangePopupUI>();
    }

    void Turn(ExchangePopupUI shop, string page)
    {
        _driver.Click(Tab(shop, page));
        _driver.Run(0.5f);
    }

    /// <summary>
    /// Fails if no question opens, so it is only for offers that can be paid. The offer has to be
    /// on the page that is shown.
    /// </summary>
    ExchangeConfirmPopupUI Choose(string offer)
    {
        _driver.Click(Slot(offer));
        _driver.Run(0.6f);
        ExchangeConfirmPopupUI question = Popups.Get<ExchangeConfirmPopupUI>();
        Assert.True(question.IsOpen);
        return question;
    }

    /// <summary>Pays, and waits for the popup that shows the goods. The disk has to note the exchange first.</summary>
    void Pay()
    {
        // Waits for the reward popup rather than a fixed time. If the purchase is refused, that
        // popup doesn't come and the wait runs into its limit.
        _driver.Click(Popups.Get<ExchangeConfirmPopupUI>().confirmButton);
        _driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
        _driver.Run(0.5f);
    }

    int Press(Button button, ExchangeConfirmPopupUI question)
    {
        // A locked button is passed over. Where only one can be bought the number then stays as it
        // is, and the caller still gets the right maximum.
        if (button.isPressable)
            _driver.Click(button);
        return question.Quantity;
    }

    /// <summary>
    /// Throws if the offer isn't on the screen, which mostly means that another page is turned to.
    /// </summary>
    static ExchangeSlot Slot(string offer) => Slots().Single(slot => slot.ExchangeId == offer);

    /// <summary>
    /// Read anew at each call, because the slots change with the page.
    /// </summary>
    static List<ExchangeSlot> Slots()
    {
        List<ExchangeSlot> slots = [];
        Popups.Get<ExchangePopupUI>().Object.GetAllInChildren(slots);
        return slots;
    }

    static IEnumerable<ExchangeTab> AllTabs(ExchangePopupUI shop)
    {
        List<ExchangeTab> tabs = [];
        shop.Object.GetAllInChildren(tabs);
        // A tab that is on its way out still hangs below the shop and would count as a page.
        // Sorting by place gives the order on the screen.
        return tabs.Where(static tab => !tab.IsLeaving).OrderBy(static tab => tab.Object.Place);
    }

    static ExchangeTab Tab(ExchangePopupUI shop, string page) => AllTabs(shop).Single(tab => tab.PageId == page);

    /// <summary>The pages in their order, without those of events, which come and go.</summary>
    static List<string> Tabs(ExchangePopupUI shop) =>
        [.. AllTabs(shop).Select(static tab => tab.PageId).Where(static page => page is Fragments or Shells or Raid)];

    bool Make(string exchangeId, int count)
    {
        (_, ExchangeShopItemData cost, ExchangeShopItemData reward) = Shop.Exchange.Find(exchangeId).Value;
        // Goes past the popups straight to the orders, so a refusal comes from there and not from
        // a locked button. Tells whether the order was accepted, which without a line the game
        // decides alone.
        return _driver.Ask(_ => Shop.Orders.Make(cost, reward, count));
    }
}
