/*
 * Drives the shop's screen as a player would, by clicks and passing time, against a server of the
 * tests' own, and compares what is shown with what the player owns. The constructor starts a game
 * without a store for money; tests that need one call OpenStore, which disposes of that game and
 * starts another. Both go through Start, which sets the shared clock to noon, signs in and loads
 * the player's data. Time passes only when the driver steps, so the helpers Open, Turn,
 * AskForTickets and Buy each run the game for a while before a test looks at the result. The
 * lookups need a shop that has been opened before.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>Zeriz's shop, for a newcomer who has cleared ten stages at once. It is noon in Korea.</summary>
public sealed class ShopScreenTests : IDisposable
{
    /// <summary>So the next day of the shop, which begins at five, is 17 hours away.</summary>
    static readonly DateTimeOffset _noon = new(2026, 7, 20, 3, 0, 0, TimeSpan.Zero);

    /// <summary>
    /// The server and the game read the same clock. Tests jump to another day by moving its Begin.
    /// </summary>
    readonly WallClock _clock = new(_noon);
    /// <summary>
    /// Taken from the game that the constructor starts, but also compared after OpenStore, so both
    /// kinds of start must give a newcomer the same number of gems.
    /// </summary>
    readonly int _gemsAtFirst;
    GameDriver _driver;

    public ShopScreenTests()
    {
        _driver = Start(StoreMode.Closed);
        _gemsAtFirst = Owned.starGem;
    }

    static Economy Rules => UserCurrencyManager.Rules;

    /// <summary>
    /// Looked up at each use, since a test may replace the driver. A manager kept in a field would
    /// belong to the game that was disposed of.
    /// </summary>
    ShopManager Shop => _driver.Find<ShopManager>();
    ServerAuthorityData Owned => _driver.Find<SaveLoadDataManager>().Server;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    static RewardPopup Rewards => Popups.Get<RewardPopup>();
    static ExchangeConfirmPopupUI Question => Popups.Get<ExchangeConfirmPopupUI>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_opens_on_its_first_page_whatever_was_seen_last()
    {
        ShopUI shop = Open();
        Assert.Equal(
            (ShopTab.Summon, $"{_gemsAtFirst}", $"{Owned.crystalStones}"),
            (shop.CurrentTab, Page<ShopPurse>().starGems.Value, Page<ShopPurse>().crystalStones.Value)
        );
        // The shop is left on another page, so the next opening would show that page if it were
        // remembered.
        Turn(shop.membershipTabButton);
        shop.Close();
        _driver.Run(1);
        Assert.Equal(ShopTab.Summon, Open().CurrentTab);
    }

    [Fact]
    public void Each_tab_opens_its_own_page_on_which_its_gift_lies()
    {
        ShopUI shop = Open();
        // The doors must stand in the order in which the enum lists its tabs.
        Assert.Equal(Enum.GetValues<ShopTab>(), shop.doors.Select(static door => door.tab));
        List<ShopTab> withGift = [];
        foreach (ShopDoor door in shop.doors)
        {
            Turn(door.Object.Get<Button>());
            Assert.Equal([door], shop.doors.Where(static one => one.Page is { IsOn: true }));
            if (door.Page.GetInChildren<CounterGift>() is { } gift)
                withGift.Add(gift.page);
        }
        // The order counts here too: Gifts has to list its counter gifts in the order of the doors
        // they lie behind.
        Assert.Equal(Shop.Gifts.OfType<ICounterGift>().Select(static gift => gift.Page), withGift);
    }

    /// <summary>It lay below all draws, where nobody has found it.</summary>
    [Fact]
    public void A_piece_that_he_may_choose_lies_first_and_has_its_dots()
    {
        Open().Close();
        _driver.Run(1);
        // The box is put in doubt before both looks at the dot, so that what differs between them
        // is the server's scripted answer: 200 counted of a target of 180 means that a piece may
        // be chosen.
        Shop.Box.Doubt();
        Assert.False(ShopNews.IsOn(ShopTab.Summon));
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["gachaGetFreeStatus"] =
                """{"ok":true,"data":{"equipmentPickupEventCount":200,"equipmentPickupEventTarget":180}}""",
        };
        Open().Close();
        _driver.Run(1);
        Shop.Box.Doubt();
        Assert.True(ShopNews.IsOn(ShopTab.Summon));
        Open();
        WeeklyPieceOffer offer = Page<WeeklyPieceOffer>();
        // Places count from 0, so this is the top of the page.
        Assert.Equal((0, true), (offer.Object.Place, offer.choose.IsActive));
        _driver.Click(offer.choose);
        _driver.Run(0.6f);
        Assert.True(Popups.Get<WeeklyPiecePopup>().IsOpen);
        // Once he has chosen, draws and the free box come first again.
        Popups.Get<WeeklyPiecePopup>().Close();
        Popups.Get<ShopUI>().Close();
        // 20 is below the target of 180, so no piece is due and the offer has to give up the first
        // place.
        SaveLoadDataManager.Instance.Server.equipmentPickupEventCount = 20;
        Open();
        Assert.NotEqual(0, Page<WeeklyPieceOffer>().Object.Place);
    }

    /// <summary>What is sold for star gems there.</summary>
    static IEnumerable<ItemIDType> GoodsOn(Box shelf)
    {
        // Inactive slots are included because the shelf that is compared may be hidden, as it is
        // without a store.
        List<ShopItemSlot> goods = [];
        shelf.Object.GetAllInChildren(goods, alsoInactive: true);
        return goods.Select(static good => good.itemType);
    }

    [Fact]
    public void Without_a_store_nothing_has_a_price_in_money()
    {
        ShopUI shop = Open();
        Assert.False(Page<ShopPurse>().addStarGem.Object.IsOn);
        Turn(shop.currencyTabButton);
        CurrencyPage currencies = Page<CurrencyPage>();
        Assert.All(currencies.Packs, static pack => Assert.False(pack.Object.IsOn));
        // Without a store another box stands in for the shelf. It must hold the same goods for
        // star gems in the same order, so that nothing but the packs for money is missing.
        Assert.Equal((true, false), (currencies.few.IsActive, currencies.shelf.IsActive));
        Assert.Equal(GoodsOn(currencies.shelf), GoodsOn(currencies.few));
        Turn(shop.packageTabButton);
        Assert.Empty(Page<PackagePage>().cards.Object.Children);
        Turn(shop.membershipTabButton);
        MembershipCard food = CardOf(Membership.Fullness),
            noAds = CardOf(Membership.AdRemoval);
        // Neither card can be bought here, but they differ: one shows how else to come by the
        // membership, while the removal of ads already counts as active.
        Assert.Equal((false, true), (food.buy.Object.IsOn, food.how.Object.IsOn));
        Assert.Equal((false, true), (noAds.buy.Object.IsOn, noAds.active.Object.IsOn));
        Assert.Equal(3, noAds.Object.Place);
    }

    [Fact]
    public void Without_a_store_whoever_lacks_star_gems_is_told_so_and_not_sent_to_buy_any()
    {
        ShopUI shop = Open();
        // The shop is already open on its first page and has to stay there, though the currency
        // page is asked for.
        Hub.OpenShopWithCurrencyTab();
        Assert.Equal((ShopTab.Summon, "You don't have enough star gems."), (shop.CurrentTab, _driver.Message));
    }

    [Fact]
    public void Its_cards_rise_one_after_the_other_at_every_opening()
    {
        // The second round shows that the cards start from below again and don't just keep the
        // place they reached the first time.
        for (int opening = 0; opening < 2; opening++)
        {
            Hub.OpenShop();
            _driver.Run(0.12f);
            Box[] cards =
            [
                .. Page<SummonPage>().sections.content.Object.Children.Select(static card => card.Get<Box>()),
            ];
            // Shortly after opening, the second card is still below its place and the first is
            // ahead of it. A second later the shift of each card must be 0.
            Assert.True(cards[0].Shift.Y > cards[1].Shift.Y && cards[1].Shift.Y < 0);
            _driver.Run(1);
            Assert.All(cards, static card => Assert.Equal(0, card.Shift.Y));
            Popups.Get<ShopUI>().Close();
            _driver.Run(1);
        }
    }

    [Fact]
    public void Memberships_come_with_the_third_stage()
    {
        // Cleared stages are saved counting from 0: 1 means that two are cleared, so the page is
        // still locked, and the 2 set further down is the third stage that the door names.
        Owned.highestNormalStageCleared = 1;
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        ShopUI shop = Popups.Get<ShopUI>();
        Assert.Equal((ShopTab.Summon, false), (shop.CurrentTab, shop.membershipTabButton.isPressable));
        ShopDoor door = shop.membershipTabButton.Object.Get<ShopDoor>();
        Assert.Equal(
            (true, $"<sprite=icons/lock> {Game.Of<Texts>().Format("stone.opens", 3)}"),
            (door.opensWith.IsActive, door.opensWith.Value)
        );
        // The daily gems lie on that page, so until it opens they put no dot on the shop.
        Shop.Box.Doubt();
        // The tickets' gift would put a dot on the shop as well. With it taken, the gems are the
        // one gift left, and they can be claimed without being announced.
        Shop.Tickets.MarkTaken();
        Assert.Equal((true, false), (Shop.Gems.CanClaim, ShopNews.HasAny));
        shop.Close();
        _driver.Run(1);
        Owned.highestNormalStageCleared = 2;
        // No time runs between the change of the stage and this look, so the dot must follow from
        // the saved stage itself and not from a later refresh.
        Assert.True(ShopNews.HasAny);
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        Assert.Equal((ShopTab.Membership, false), (shop.CurrentTab, door.opensWith.IsActive));
    }

    [Fact]
    public void Each_membership_has_a_card()
    {
        Turn(Open().membershipTabButton);
        // Both sides are sorted, so the order of the cards on the page is free, but a membership
        // in the rules without a card, or a card without one, fails.
        Assert.Equal(
            UserCurrencyManager.Rules.memberships.Select(static one => one.id).Order(),
            Page<MembershipPage>().Cards.Select(static card => card.membership).Order()
        );
    }

    [Fact]
    public void The_last_day_of_a_membership_runs_until_it_has_ended()
    {
        Turn(Open().membershipTabButton);
        MembershipCard food = CardOf(Membership.Fullness);
        // The end is given in Unix seconds, here 5 seconds ahead. After 2 seconds the card is
        // still active and its text has moved on; after 7 it has ended.
        Shop.ApplyMembershipCache(null, DailyResetPolicy.NowUtcMs / 1000 + 5, null, null);
        string before = food.days.Value;
        _driver.Run(2);
        Assert.True(food.active.Object.IsOn);
        Assert.NotEqual(before, food.days.Value);
        _driver.Run(5);
        Assert.False(food.active.Object.IsOn);
    }

    [Fact]
    public void With_a_store_packs_have_a_price_and_the_first_of_each_size_holds_twice_as_much()
    {
        // The numbers belong to the packs on sale: six carry the mark for twice as much, and the
        // second pack holds 20 gems. Its first purchase gives 2 * 20 = 40 and takes away one mark,
        // which leaves five.
        const int Sizes = 6,
            GemsInSecond = 20;
        OpenStore();
        Hub.OpenShopWithCurrencyTab();
        _driver.Run(1);
        Assert.Equal(ShopTab.Currency, Popups.Get<ShopUI>().CurrentTab);
        CurrencyPage page = Page<CurrencyPage>();
        Assert.All(page.Packs, static pack => Assert.Equal((true, "Trial"), (pack.Object.IsOn, pack.price.Value)));
        Assert.Equal(1, page.shelf.Object.LocalScale.X);
        Assert.Equal(Sizes, page.Packs.Count(static pack => pack.twice.Object.IsOn));
        Buy(page.Packs[1].buy);
        Assert.Equal(
            (_gemsAtFirst + 2 * GemsInSecond, Sizes - 1),
            (Owned.starGem, page.Packs.Count(static pack => pack.twice.Object.IsOn))
        );
    }

    [Fact]
    public void With_a_store_a_package_of_the_day_is_sold_once_and_says_when_the_next_one_comes()
    {
        OpenStore();
        Turn(Open().packageTabButton);
        PackageCard daily = _driver.Find<PackageCard>();
        Assert.Equal(("Daily bundle (0/1)", true), (daily.title.Value, daily.buy.Object.IsOn));
        // A few seconds have passed since noon, so of the 17 hours just under 17 are left: 0 days,
        // 16 hours and 59 minutes. The seconds are left out, as they depend on how long the steps
        // before took.
        Assert.StartsWith("New in 00:16:59:", daily.left.Value);
        Buy(daily.buy);
        // The purchase is over before the card knows of it, so the test waits for the card to
        // change.
        _driver.StepUntil(() => daily.soldOut.Object.IsOn, 5);
        Assert.Equal("Daily bundle (1/1)", daily.title.Value);
    }

    [Fact]
    public void With_a_store_a_membership_has_a_price_and_runs_for_28_days()
    {
        OpenStore();
        Turn(Open().membershipTabButton);
        MembershipCard food = CardOf(Membership.Fullness);
        Assert.Equal((true, "Trial"), (food.buy.Object.IsOn, food.price.Value));
        Buy(food.buy);
        _driver.StepUntil(() => food.active.Object.IsOn, 5);
        Assert.Equal("28 d left", food.days.Value);
    }

    /// <summary>The button can still be pressed, since that has the store asked again.</summary>
    [Fact]
    public void Whatever_is_paid_later_has_no_price_until_then()
    {
        OpenStore();
        ShopUI shop = Open();
        Turn(shop.packageTabButton);
        PackageCard daily = _driver.Find<PackageCard>();
        PayLater(daily.buy, daily.price);
        Turn(shop.membershipTabButton);
        MembershipCard food = CardOf(Membership.Fullness);
        PayLater(food.buy, food.price);
        Turn(shop.currencyTabButton);
        StorePack gems = Page<CurrencyPage>().Packs[1];
        PayLater(gems.buy, gems.price);

        // The payment is put off in the trial store, so no reward opens and Buy returns early. The
        // button must stay within reach while its price gives way to the notice.
        void PayLater(Button buy, Text price)
        {
            Assert.Equal("Trial", price.Value);
            Buy(buy, static store => store.later);
            Assert.Equal((true, "Payment being checked"), (buy.IsInReach, price.Value));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_package_of_the_day_is_for_sale_again_tomorrow(bool isPageOpenMeanwhile)
    {
        OpenStore();
        ShopUI shop = Open();
        Turn(shop.packageTabButton);
        PackageCard daily = _driver.Find<PackageCard>();
        Buy(daily.buy);
        _driver.StepUntil(() => daily.soldOut.Object.IsOn, 5);
        // When the page isn't to stay open, the player looks at another one while the day changes
        // and comes back afterwards. Otherwise the page has to notice the new day by itself.
        if (!isPageOpenMeanwhile)
            Turn(shop.shopTabButton);
        // From noon this leads to five in the morning in Korea, when the shop's next day begins.
        _clock.Begin += TimeSpan.FromHours(17);
        _driver.Run(1);
        if (!isPageOpenMeanwhile)
            Turn(shop.packageTabButton);
        _driver.StepUntil(() => daily.buy.Object.IsOn, 5);
        Assert.Equal("Daily bundle (0/1)", daily.title.Value);
    }

    [Fact]
    public void A_page_that_is_asked_for_while_the_shop_closes_is_shown_this_once()
    {
        ShopUI shop = Open();
        // No time runs between closing and the next call, so the request meets a shop that is
        // still closing. It must not get lost, nor may its page stick for the opening after.
        shop.Close();
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        Assert.Equal((true, ShopTab.Membership), (shop.IsOpen, shop.CurrentTab));
        shop.Close();
        _driver.Run(1);
        Assert.Equal(ShopTab.Summon, Open().CurrentTab);
    }

    [Theory]
    [InlineData(ShopTab.Membership)]
    [InlineData(ShopTab.Package)]
    public void A_gift_that_neither_disk_nor_server_takes_can_be_taken_later(ShopTab page)
    {
        // The disk can only be handed over at the start, so the game from the constructor gives
        // way to a new one.
        _driver.Dispose();
        var disk = new ForgetfulFiles();
        _driver = Start(StoreMode.Closed, disk);
        CounterGift gift = OpenGift(page);
        // The disk fails from here on and not earlier, since starting the game and opening the
        // page come first. With the server cut off as well, the claim can be kept nowhere.
        disk.CallsLeft = 0;
        _driver.Server.IsCut = true;
        _driver.Click(gift.claim);
        _driver.StepUntil(() => _driver.Message.Contains("The daily gift couldn't be claimed."), 30);
        _driver.Run(1);
        // Nothing may look as if the gift had been given: no reward, no mark that it was taken.
        // The button rests for a time and must come back within 70 seconds once disk and server
        // work again.
        Assert.Equal((false, false, false), (Rewards.IsOpen, gift.taken.Object.IsOn, gift.claim.isPressable));
        disk.CallsLeft = int.MaxValue;
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => gift.claim.isPressable, 70);
        // The failures were provoked, so the errors they logged are cleared before the driver is
        // disposed of.
        _driver.Log.Errors.Clear();
    }

    [Theory]
    [InlineData(ShopTab.Membership)]
    [InlineData(ShopTab.Package)]
    public void A_gift_says_what_it_holds_and_is_the_players_at_once_and_once(ShopTab page)
    {
        CounterGift gift = OpenGift(page);
        Assert.Equal(
            $"<sprite=icons/gem> {Rules.dailyStarGems}   "
                + $"<sprite=icons/ticket-fast> {Rules.dailyAccelerationTickets}",
            gift.holds.Value
        );
        Assert.Equal((true, true), (gift.claim.isPressable, HasDot(page)));
        // With answers 2 seconds late, the checks below, about 1.3 seconds after the look began,
        // show what the game does before the server has said anything.
        _driver.Server.DelaySeconds = 2;
        // The server is asked what there is before the gift is taken, and its answer comes afterwards.
        (page == ShopTab.Package ? Shop.Tickets.Read() : Shop.Gems.Read()).Watch("a look");
        _driver.Run(0.5f);
        _driver.Click(gift.claim);
        // The second press comes at once, without a step between, and must not bring a second
        // gift.
        gift.claim.Press();
        _driver.Run(0.8f);
        Assert.Equal(
            (true, $"{WithGift}", false, false),
            (Rewards.IsOpen, Page<ShopPurse>().starGems.Value, gift.claim.Object.IsOn, HasDot(page))
        );
        _driver.Click(Rewards.confirmButton);
        // By now the late answers are in. The look was asked for before the claim, so its older
        // count must not take the gift away again.
        _driver.Run(8);
        Assert.Equal(
            (WithGift, Rules.dailyAccelerationTickets),
            (Owned.starGem, ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket))
        );
        Assert.Equal((false, true), (gift.claim.Object.IsOn, gift.wait.Object.IsOn));
    }

    [Theory]
    [InlineData(ShopTab.Membership)]
    [InlineData(ShopTab.Package)]
    public void A_gift_that_was_taken_comes_again_tomorrow(ShopTab page)
    {
        CounterGift gift = OpenGift(page);
        _driver.Click(gift.claim);
        _driver.StepUntil(static () => Rewards.IsOpen, 5);
        _driver.Run(0.5f);
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
        // Less than 17 hours are left by now, so the text rounds up to full hours.
        Assert.Equal((false, "17 h"), (gift.claim.Object.IsOn, gift.waitTime.Value));
        _clock.Begin += TimeSpan.FromHours(17);
        _driver.StepUntil(() => gift.claim is { isPressable: true, Object.IsOn: true }, 10);
        Assert.True(HasDot(page));
    }

    /// <summary>
    /// Both devices send the same key, so the server repeats its first answer, in which the gift is listed.
    /// </summary>
    [Theory]
    [InlineData(ShopTab.Membership)]
    [InlineData(ShopTab.Package)]
    public void A_gift_that_was_taken_on_another_device_is_not_celebrated(ShopTab page)
    {
        CounterGift gift = OpenGift(page);
        // The page was opened before this claim, so the button still offers the gift although the
        // server has already given it.
        if (page == ShopTab.Package)
            _driver.Ask(static ct =>
                BackendClients.SweepTicket.ClaimPackageDailySupplyAsync(
                    $"claim:sweepPackageDaily:{DailyGemGift.Day}",
                    ct
                )
            );
        else
            _driver.Ask(static ct =>
                BackendClients.Membership.ClaimDailyStarGemAsync(
                    new() { idempotencyKey = $"claim_stargem:{DailyGemGift.Day}" },
                    ct
                )
            );
        _driver.Click(gift.claim);
        _driver.Run(3);
        // The click brings no reward, but the gems and tickets of the one gift must be counted
        // here too, and the page must show the wait for the next.
        Assert.Equal(
            (false, WithGift, Rules.dailyAccelerationTickets, true),
            (
                Rewards.IsOpen,
                Owned.starGem,
                ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket),
                gift.wait.Object.IsOn
            )
        );
    }

    [Fact]
    public void Tickets_are_counted_until_the_last_one_of_the_day_is_sold()
    {
        int most = Rules.accelerationTicketsADay;
        Turn(Open().packageTabButton);
        TicketOffer tickets = Page<TicketOffer>();
        Assert.Equal(
            ($"Acceleration Ticket (0/{most})", $"{most} left today"),
            (tickets.title.Value, tickets.left.Value)
        );
        AskForTickets();
        _driver.Click(Question.maxButton);
        Assert.Equal(most, Question.Quantity);
        // One fewer than the most is bought first, so that exactly one ticket is left for the
        // second purchase to sell out.
        _driver.Click(Question.minusButton);
        Confirm();
        Assert.Equal($"Acceleration Ticket ({most - 1}/{most})", tickets.title.Value);
        // The reward is confirmed first because the next click is meant for the page beneath it.
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
        AskForTickets();
        Confirm();
        Assert.Equal((false, true), (tickets.buy.Object.IsOn, tickets.soldOut.Object.IsOn));

        void Confirm()
        {
            _driver.Click(Question.confirmButton);
            _driver.StepUntil(static () => Rewards.IsOpen, 10);
            _driver.Run(1);
        }
    }

    [Fact]
    public void Tickets_whose_answer_was_lost_are_paid_once()
    {
        int price = Rules.accelerationTicketsADay * Rules.accelerationTicketPrice;
        // Spends all but the price of a full day's tickets, so that the purchase leaves exactly 0
        // gems. The second press then comes from a player who couldn't pay again.
        _driver.Ask(_ => UserCurrencyManager.Instance.RequestSpendStarGemAsync(_gemsAtFirst - price, "Revive"));
        Turn(Open().packageTabButton);
        AskForTickets();
        _driver.Click(Question.maxButton);
        int bought = Question.Quantity;
        // The server still carries out the purchase, but its answers don't arrive, so the game
        // can't tell whether it was paid.
        _driver.Server.LostAnswers = 10;
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, 60);
        Assert.Equal(
            ("The server isn't answering. Press again: you'll only pay once.", true),
            (_driver.Message, Question.IsOpen)
        );
        _driver.Server.LostAnswers = 0;
        // He sees by then that his gems are gone, and needs no others.
        _driver.StepUntil(() => Owned.starGem == 0, 60);
        // The repeated press has to be taken for the same purchase: it ends in the reward although
        // there are no gems left, and the tickets are counted once.
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(static () => Rewards.IsOpen, 10);
        _driver.Run(1);
        Assert.Equal((0, bought), (Owned.starGem, ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket)));
    }

    [Fact]
    public void Each_press_for_tickets_that_are_gone_is_answered()
    {
        Turn(Open().packageTabButton);
        AskForTickets();
        // The question still holds the full number for the day, which is one too many after the
        // purchase below.
        _driver.Click(Question.maxButton);
        // The player has bought one on another device.
        _driver.Ask(static ct => BackendClients.SweepTicket.PurchaseDailyAsync("other", 1, ct));
        for (int press = 0; press < 2; press++)
        {
            _driver.Click(Question.confirmButton);
            _driver.StepUntil(() => _driver.Message.Length > 0, 5);
            // The first message must have gone before the second press, or it would pass for the
            // answer to that one.
            _driver.StepUntil(() => _driver.Message.Length == 0, 10);
        }
        Assert.True(Question.IsOpen);
    }

    [Fact]
    public void Another_screen_can_sell_stones_and_a_purchase_that_still_waits_can_be_changed()
    {
        const int Price = 100;
        // Gems that are on their way can be spent too, but the purchase waits for them.
        Owned.starGem = 3 * Price - Rules.dailyStarGems;
        _driver.Server.DelaySeconds = 3;
        Assert.True(
            _driver.Ask(static _ =>
                ClaimPendingOverlay.EnqueueMembershipStarGemClaim(
                    AuthRuntimeContext.Uid,
                    DailyGemGift.Day,
                    Rules.dailyStarGems,
                    1
                )
            )
        );
        ShopUI.OpenPurchaseConfirmPopup(ItemIDType.PickupCatalystStone, Price, preferredQuantity: 5);
        _driver.Run(0.6f);
        Assert.Equal(
            (true, 3, false, false),
            (Question.IsOpen, Question.Quantity, Question.remainQuantityText.Object.IsOn, Popups.Get<ShopUI>().IsOpen)
        );
        _driver.Click(Question.confirmButton);
        _driver.Run(0.3f);
        // While the purchase waits, the player wants fewer.
        _driver.Click(Question.minusButton);
        // Long enough for the delayed answers to arrive. The purchase of three must not go through
        // once the number was changed: the question stays open with 2, and no stone has come.
        _driver.Run(12);
        Assert.Equal(
            (true, 2, 0),
            (Question.IsOpen, Question.Quantity, ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone))
        );
        _driver.Server.DelaySeconds = 0;
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => Rewards.IsOpen, 10);
        _driver.Run(1);
        // The gems set above were known to the game alone. The server works from its own count, so
        // the end is the first amount plus the gift less 200.
        Assert.Equal(
            (2, WithGift - 2 * Price),
            (ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone), Owned.starGem)
        );
    }

    [Fact]
    public void The_question_goes_with_the_shop()
    {
        ShopUI shop = Open();
        _driver.Click(Page<ShopPurse>().addCrystalStone);
        _driver.Run(0.6f);
        Assert.True(Question.IsOpen);
        shop.Close();
        _driver.Run(1);
        Assert.False(Question.IsOpen);
    }

    [Fact]
    public void A_hundred_openings_leave_one_listener()
    {
        ShopUI shop = Open();
        // Each page is shown once before the first count, so listeners that a page adds on its
        // first showing aren't mistaken for a leak.
        foreach (Button door in (Button[])[shop.membershipTabButton, shop.packageTabButton, shop.currencyTabButton])
            Turn(door);
        Close();
        int before = CountListeners();
        for (int i = 0; i < 100; i++)
        {
            Hub.OpenShop();
            _driver.Run(0.4f);
            Close();
        }
        Assert.Equal(before, CountListeners());

        void Close()
        {
            shop.Close();
            _driver.Run(0.4f);
        }

        // Adds up the listeners on these objects only. A further source of events that the shop
        // listens to has to be added here to be watched.
        int CountListeners() =>
            (
                (object[])
                    [
                        Shop,
                        Shop.Gems,
                        Shop.Box,
                        Shop.Tickets,
                        Shop.Boards,
                        _driver.Find<UserCurrencyManager>(),
                        _driver.Find<ItemManager>(),
                    ]
            ).Sum(Listeners.Of);
    }

    /// <summary>How many star gems the player has after taking one gift.</summary>
    int WithGift => _gemsAtFirst + Rules.dailyStarGems;

    GameDriver Start(StoreMode store, IFiles? files = null)
    {
        // Set before the server is made, which gets this clock, so that a second start in the same
        // test begins at noon again.
        _clock.Begin = _noon;
        GameDriver driver = GameDriver.Start(
            "ground",
            files: files,
            language: "en",
            server: new OwnServer(_clock, store: store),
            wallClock: _clock
        );
        // This can only follow once the driver has made its game.
        _clock.Game = driver.Game;
        driver.SignIn();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        // The three run side by side, and the game has to be stepped for them to finish.
        Task begun = Task.WhenAll(
            driver.Find<UserCurrencyManager>().InitializeCurrency(),
            driver.Find<ShopManager>().Initialize(),
            driver.Find<IAPManager>().TryOpenStoreAsync()
        );
        driver.StepUntil(() => begun.IsCompleted, 10);
        // Set after loading. Counting from 0, the 9 stands for ten cleared stages.
        save.Server.highestNormalStageCleared = 9;
        return driver;
    }

    /// <summary>Begins anew in a shop that sells for money.</summary>
    void OpenStore()
    {
        _driver.Dispose();
        _driver = Start(StoreMode.Trial);
    }

    ShopUI Open()
    {
        // The second that follows lets the shop open and its cards come to rest before anything is
        // clicked.
        Hub.OpenShop();
        _driver.Run(1);
        return Popups.Get<ShopUI>();
    }

    void Turn(Button door)
    {
        _driver.Click(door);
        _driver.Run(0.5f);
    }

    /// <summary>One gift lies on the page of memberships, and one on that of packages.</summary>
    CounterGift OpenGift(ShopTab page)
    {
        Open();
        Turn(DoorTo(page));
        // There are two such gifts, so the page is turned first and only active objects are
        // searched. Page would search hidden pages too and could find the other gift.
        return Active<CounterGift>();
    }

    static bool HasDot(ShopTab page) => DoorTo(page).Object.Get<ShopDoor>().pin.Object.IsOn;

    /// <summary>
    /// Made for the two pages with a gift: any tab other than Package leads to the memberships.
    /// </summary>
    static Button DoorTo(ShopTab page) =>
        page == ShopTab.Package ? Popups.Get<ShopUI>().packageTabButton : Popups.Get<ShopUI>().membershipTabButton;

    /// <summary>
    /// The page of packages must be open already, since its button is clicked.
    /// </summary>
    void AskForTickets()
    {
        _driver.Click(Page<TicketOffer>().buy);
        _driver.Run(0.6f);
    }

    /// <summary>
    /// Clicks through the trial store, paying unless another of its buttons is chosen. If a reward
    /// opens it is confirmed, so the shop can be clicked again afterwards; a payment put off ends
    /// without one.
    /// </summary>
    void Buy(Button button, Func<TrialStorePopup, Button>? answer = null)
    {
        _driver.Click(button);
        TrialStorePopup store = Popups.Get<TrialStorePopup>();
        _driver.StepUntil(() => store.IsOpen, 5);
        _driver.Run(0.5f);
        _driver.Click(answer is null ? store.pay : answer(store));
        _driver.Run(2);
        if (!Rewards.IsOpen)
            return;
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
    }

    /// <summary>
    /// Single also fails if two cards show the same membership.
    /// </summary>
    static MembershipCard CardOf(string membership) =>
        Page<MembershipPage>().Cards.Single(card => card.membership == membership);

    /// <summary>
    /// Finds a page even while another tab hides it, so tests can read it without turning to it.
    /// </summary>
    static T Page<T>()
        where T : Component => Popups.Get<ShopUI>().Object.GetInChildren<T>(alsoInactive: true);

    static T Active<T>()
        where T : Component => Popups.Get<ShopUI>().Object.GetInChildren<T>();
}
