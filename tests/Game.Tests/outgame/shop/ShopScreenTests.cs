using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>Zeriz's shop, for a newcomer who has cleared ten stages at once. It is noon in Korea.</summary>
public sealed class ShopScreenTests : IDisposable
{
    static readonly DateTimeOffset _noon = new(2026, 7, 20, 3, 0, 0, TimeSpan.Zero);

    readonly WallClock _clock = new(_noon);
    readonly int _first;
    GameDriver _driver;

    public ShopScreenTests()
    {
        _driver = Start(StoreMode.Closed);
        _first = Owned.starGem;
    }

    static Economy Rules => UserCurrencyManager.Rules;

    ShopManager Shop => _driver.Find<ShopManager>();
    ServerAuthorityData Owned => _driver.Find<SaveLoadDataManager>().Server;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    static RewardPopup Rewards => Popups.Get<RewardPopup>();
    static ExchangeConfirmPopupUI Question => Popups.Get<ExchangeConfirmPopupUI>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_opens_on_its_first_page_and_without_a_store_nothing_has_a_price_in_money()
    {
        ShopUI shop = Open();
        Assert.Equal(
            (ShopTab.Summon, $"{_first}", $"{Owned.crystalStones}"),
            (shop.CurrentTab, Page<ShopPurse>().starGems.Value, Page<ShopPurse>().crystalStones.Value)
        );
        Assert.False(Page<ShopPurse>().addStarGem.Object.IsOn);
        Turn(shop.currencyTabButton);
        Assert.All(Page<CurrencyPage>().packs, static pack => Assert.False(pack.Object.IsOn));
        Assert.Equal((true, false), (Page<CurrencyPage>().few.IsActive, Page<CurrencyPage>().shelf.IsActive));
        Turn(shop.packageTabButton);
        Assert.Empty(Page<PackagePage>().cards.Object.Children);
        Turn(shop.membershipTabButton);
        MembershipPage members = Page<MembershipPage>();
        Assert.Equal(
            (false, true, false, true),
            (
                members.fullness.buy.Object.IsOn,
                members.fullness.how.Object.IsOn,
                members.adRemoval.buy.Object.IsOn,
                members.adRemoval.active.Object.IsOn
            )
        );
        Assert.Equal(3, members.adRemoval.Object.Place);
        shop.Close();
        _driver.Run(1);
        Assert.Equal(ShopTab.Summon, Open().CurrentTab);
        // Who lacks star gems is told so, as there are none to buy.
        Hub.OpenShopWithCurrencyTab();
        Assert.Equal((ShopTab.Summon, "You don't have enough star gems."), (shop.CurrentTab, _driver.Message));
    }

    [Fact]
    public void Its_cards_rise_one_after_the_other_at_every_opening()
    {
        for (int opening = 0; opening < 2; opening++)
        {
            Hub.OpenShop();
            _driver.Run(0.12f);
            Box[] cards =
            [
                .. Page<SummonPage>().sections.content.Object.Children.Select(static card => card.Get<Box>()),
            ];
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
        Owned.highestNormalStageCleared = 1;
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        ShopUI shop = Popups.Get<ShopUI>();
        Assert.Equal((ShopTab.Summon, false), (shop.CurrentTab, shop.membershipTabButton.isPressable));
        // The gems behind it call nobody.
        Shop.Box.Doubt();
        Shop.Tickets.MarkTaken();
        Assert.Equal((true, false), (Shop.Gems.CanClaim, ShopNews.HasAny));
        shop.Close();
        _driver.Run(1);
        Owned.highestNormalStageCleared = 2;
        Assert.True(ShopNews.HasAny);
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        Assert.Equal(ShopTab.Membership, shop.CurrentTab);
    }

    [Fact]
    public void The_last_day_of_a_membership_runs_until_it_has_ended()
    {
        Turn(Open().membershipTabButton);
        MembershipCard food = Page<MembershipPage>().fullness;
        Shop.ApplyMembershipCache(null, DailyResetPolicy.NowUtcMs / 1000 + 5, null, null);
        string before = food.days.Value;
        _driver.Run(2);
        Assert.True(food.active.Object.IsOn);
        Assert.NotEqual(before, food.days.Value);
        _driver.Run(5);
        Assert.False(food.active.Object.IsOn);
    }

    [Fact]
    public void With_a_store_packs_packages_and_memberships_have_prices()
    {
        _driver.Dispose();
        _driver = Start(StoreMode.Trial);
        Hub.OpenShopWithCurrencyTab();
        _driver.Run(1);
        ShopUI shop = Popups.Get<ShopUI>();
        Assert.Equal(ShopTab.Currency, shop.CurrentTab);
        Assert.All(Page<CurrencyPage>().packs, static pack =>
            Assert.Equal((true, "Trial"), (pack.Object.IsOn, pack.price.Value))
        );
        Assert.Equal(1, Page<CurrencyPage>().shelf.Object.LocalScale.X);
        Assert.Equal(6, Page<CurrencyPage>().packs.Count(static pack => pack.twice.Object.IsOn));
        Buy(Page<CurrencyPage>().packs[1].buy);
        // The first pack of each size holds twice as much.
        Assert.Equal(
            (_first + 2 * 20, 5),
            (Owned.starGem, Page<CurrencyPage>().packs.Count(static pack => pack.twice.Object.IsOn))
        );
        Turn(shop.packageTabButton);
        PackageCard daily = _driver.Find<PackageCard>();
        Assert.Equal(("Daily bundle (0/1)", true), (daily.title.Value, daily.buy.Object.IsOn));
        Assert.StartsWith("New in 00:16:59:", daily.left.Value);
        Buy(daily.buy);
        _driver.StepUntil(() => daily.soldOut.Object.IsOn, 5);
        Assert.Equal("Daily bundle (1/1)", daily.title.Value);
        Turn(shop.membershipTabButton);
        MembershipCard food = Page<MembershipPage>().fullness;
        Assert.Equal((true, "Trial"), (food.buy.Object.IsOn, food.price.Value));
        Buy(food.buy);
        _driver.StepUntil(() => food.active.Object.IsOn, 5);
        Assert.Equal("28 d left", food.days.Value);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_package_of_the_day_is_for_sale_again_tomorrow(bool isSeen)
    {
        _driver.Dispose();
        _driver = Start(StoreMode.Trial);
        ShopUI shop = Open();
        Turn(shop.packageTabButton);
        PackageCard daily = _driver.Find<PackageCard>();
        Buy(daily.buy);
        _driver.StepUntil(() => daily.soldOut.Object.IsOn, 5);
        if (!isSeen)
            Turn(shop.shopTabButton);
        _clock.Begin += TimeSpan.FromHours(17);
        _driver.Run(1);
        if (!isSeen)
            Turn(shop.packageTabButton);
        _driver.StepUntil(() => daily.buy.Object.IsOn, 5);
        Assert.Equal("Daily bundle (0/1)", daily.title.Value);
    }

    [Fact]
    public void A_page_that_was_wished_while_the_shop_closed_comes_at_no_later_opening()
    {
        ShopUI shop = Open();
        shop.Close();
        Hub.OpenShopWithMembershipTab();
        _driver.Run(1);
        Assert.False(shop.IsOpen);
        Assert.Equal(ShopTab.Summon, Open().CurrentTab);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_gift_that_neither_disk_nor_server_takes_can_be_taken_later(bool isSupply)
    {
        _driver.Dispose();
        var disk = new ForgetfulFiles();
        _driver = Start(StoreMode.Closed, disk);
        ShopUI shop = Open();
        Turn(isSupply ? shop.packageTabButton : shop.membershipTabButton);
        CounterGift gift = Active<CounterGift>();
        disk.CallsLeft = 0;
        _driver.Server.IsCut = true;
        _driver.Click(gift.claim);
        _driver.StepUntil(() => _driver.Message == "The daily gift couldn't be claimed.", 30);
        _driver.Run(1);
        Assert.Equal((false, false, false), (Rewards.IsOpen, gift.taken.Object.IsOn, gift.claim.isPressable));
        disk.CallsLeft = int.MaxValue;
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => gift.claim.isPressable, 70);
        _driver.Log.Errors.Clear();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_gift_is_his_at_once_and_gone_until_tomorrow(bool isSupply)
    {
        ShopUI shop = Open();
        Button tab = isSupply ? shop.packageTabButton : shop.membershipTabButton;
        Turn(tab);
        CounterGift gift = Active<CounterGift>();
        ShopDoor door = tab.Object.Get<ShopDoor>();
        Assert.Equal(
            (
                true,
                true,
                $"<sprite=icons/gem> {Rules.dailyStarGems}   "
                    + $"<sprite=icons/ticket-fast> {Rules.dailyAccelerationTickets}"
            ),
            (gift.claim.isPressable, door.pin.Object.IsOn, gift.holds.Value)
        );
        _driver.Server.DelaySeconds = 2;
        // This look is sent before he takes the gift.
        (isSupply ? Shop.Tickets.Read() : Shop.Gems.Read()).Watch("a look");
        _driver.Run(0.5f);
        _driver.Click(gift.claim);
        gift.claim.Press();
        _driver.Run(0.8f);
        Assert.Equal(
            (true, $"{WithGift}", false, false),
            (Rewards.IsOpen, Page<ShopPurse>().starGems.Value, gift.claim.Object.IsOn, door.pin.Object.IsOn)
        );
        _driver.Click(Rewards.confirmButton);
        _driver.Run(8);
        Assert.Equal(
            (WithGift, Rules.dailyAccelerationTickets, false, true),
            (
                Owned.starGem,
                ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket),
                gift.claim.Object.IsOn,
                gift.wait.Object.IsOn
            )
        );
        Assert.Equal("17 h", gift.waitTime.Value);
        // The next day begins at five.
        _clock.Begin += TimeSpan.FromHours(17);
        _driver.StepUntil(() => gift.claim is { isPressable: true, Object.IsOn: true }, 10);
        Assert.True(door.pin.Object.IsOn);
    }

    /// <summary>The key of a claim is the same there, and its answer tells what was given the first time.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_gift_that_was_taken_on_another_device_is_not_celebrated(bool isSupply)
    {
        ShopUI shop = Open();
        Turn(isSupply ? shop.packageTabButton : shop.membershipTabButton);
        CounterGift gift = Active<CounterGift>();
        if (isSupply)
            _driver.Ask(static ct =>
                FirebaseSweepTicketEconomyBackendClient.Instance.ClaimPackageDailySupplyAsync(
                    $"claim:sweepPackageDaily:{DailyGemGift.Day}",
                    ct
                )
            );
        else
            _driver.Ask(static ct =>
                FirebaseMembershipBackendClient.Instance.ClaimDailyStarGemAsync(
                    new() { idempotencyKey = $"claim_stargem:{DailyGemGift.Day}" },
                    ct
                )
            );
        _driver.Click(gift.claim);
        _driver.Run(3);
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
    public void Tickets_are_counted_and_a_lost_answer_is_paid_once()
    {
        int most = Rules.accelerationTicketsADay;
        ShopUI shop = Open();
        Turn(shop.packageTabButton);
        TicketOffer tickets = Page<TicketOffer>();
        Assert.Equal(
            ($"Acceleration Ticket (0/{most})", $"{most} left today"),
            (tickets.title.Value, tickets.left.Value)
        );
        _driver.Click(tickets.buy);
        _driver.Run(0.6f);
        _driver.Click(Question.maxButton);
        Assert.Equal(most, Question.Quantity);
        _driver.Click(Question.minusButton);
        _driver.Server.LostAnswers = 10;
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, 60);
        Assert.Equal(
            ("The server isn't answering. Press again: you'll only pay once.", true),
            (_driver.Message, Question.IsOpen)
        );
        _driver.Server.LostAnswers = 0;
        _driver.Run(3);
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => Rewards.IsOpen, 10);
        _driver.Run(1);
        Assert.Equal(
            (_first - (most - 1) * Rules.accelerationTicketPrice, most - 1, $"Acceleration Ticket ({most - 1}/{most})"),
            (Owned.starGem, ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket), tickets.title.Value)
        );
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
        _driver.Click(tickets.buy);
        _driver.Run(0.6f);
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => Rewards.IsOpen, 10);
        Assert.Equal((false, true), (tickets.buy.Object.IsOn, tickets.soldOut.Object.IsOn));
    }

    [Fact]
    public void Each_press_for_tickets_that_are_gone_is_answered()
    {
        Turn(Open().packageTabButton);
        _driver.Click(Page<TicketOffer>().buy);
        _driver.Run(0.6f);
        _driver.Click(Question.maxButton);
        // He has bought one on another device.
        _driver.Ask(static ct => FirebaseSweepTicketEconomyBackendClient.Instance.PurchaseDailyAsync("other", 1, ct));
        for (int press = 0; press < 2; press++)
        {
            _driver.Click(Question.confirmButton);
            _driver.StepUntil(() => _driver.Message.Length > 0, 5);
            _driver.StepUntil(() => _driver.Message.Length == 0, 10);
        }
        Assert.True(Question.IsOpen);
    }

    [Fact]
    public void Other_screens_ask_for_stones_too_and_what_he_no_longer_wants_is_not_bought()
    {
        const int Price = 100;
        // Gems that are on their way count among those that he sees, and the purchase waits for them.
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
        _driver.Click(Question.minusButton);
        _driver.Run(12);
        Assert.Equal(
            (true, 2, 0),
            (Question.IsOpen, Question.Quantity, ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone))
        );
        _driver.Server.DelaySeconds = 0;
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => Rewards.IsOpen, 10);
        _driver.Run(1);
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

        int CountListeners() =>
            (
                (object[])
                    [
                        Shop,
                        Shop.Gems,
                        Shop.Box,
                        Shop.Tickets,
                        Shop.Banners,
                        _driver.Find<UserCurrencyManager>(),
                        _driver.Find<ItemManager>(),
                    ]
            ).Sum(Listeners.Of);
    }

    int WithGift => _first + Rules.dailyStarGems;

    GameDriver Start(StoreMode store, IFiles? files = null)
    {
        _clock.Begin = _noon;
        GameDriver driver = GameDriver.Start(
            "ground",
            files: files,
            language: "en",
            server: new OwnServer(_clock, store: store),
            wallClock: _clock
        );
        _clock.Game = driver.Game;
        driver.SignIn();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        Task begun = Task.WhenAll(
            driver.Find<UserCurrencyManager>().InitializeCurrency(),
            driver.Find<ShopManager>().Initialize(),
            driver.Find<IAPManager>().TryOpenStoreAsync()
        );
        driver.StepUntil(() => begun.IsCompleted, 10);
        save.Server.highestNormalStageCleared = 9;
        return driver;
    }

    ShopUI Open()
    {
        Hub.OpenShop();
        _driver.Run(1);
        return Popups.Get<ShopUI>();
    }

    void Turn(Button door)
    {
        _driver.Click(door);
        _driver.Run(0.5f);
    }

    void Buy(Button button)
    {
        _driver.Click(button);
        TrialStorePopup store = Popups.Get<TrialStorePopup>();
        _driver.StepUntil(() => store.IsOpen, 5);
        _driver.Run(0.5f);
        _driver.Click(store.pay);
        _driver.Run(2);
        if (!Rewards.IsOpen)
            return;
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
    }

    static T Page<T>()
        where T : Component => Popups.Get<ShopUI>().Object.GetInChildren<T>(alsoInactive: true);

    static T Active<T>()
        where T : Component => Popups.Get<ShopUI>().Object.GetInChildren<T>();
}
