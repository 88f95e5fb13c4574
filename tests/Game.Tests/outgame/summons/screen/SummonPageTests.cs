/*
 * Plays the first page of the shop in a running game, to see that a draw is paid once, that a lost
 * answer can be fetched later, and that the free box and the piece of the week follow what the
 * server tells. The constructor signs in and loads the purse and the shop. A test then scripts the
 * server, mostly with Tell or Answer, opens the page with Open, clicks or presses keys, and lets
 * game time pass through the driver so that answers can arrive. What the page shows at first has
 * to be scripted before Open. Results are read from the page, the popups, the save and Drawn.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>The first page of the shop, for somebody who has 10 crystals and 300 star gems.</summary>
public sealed class SummonPageTests : IDisposable
{
    /// <summary>
    /// Three o'clock UTC is noon in Korea. The waiting times expected below, such as "17 h" and "2
    /// d 12 h left", are counted from here, so another start changes them.
    /// </summary>
    static readonly DateTimeOffset _noon = new(2026, 7, 20, 3, 0, 0, TimeSpan.Zero);

    readonly WallClock _clock = new(_noon);
    readonly GameDriver _driver;

    public SummonPageTests()
    {
        _driver = GameDriver.Start("ground", language: "en", wallClock: _clock);
        // The clock exists before the game, because the driver is started with it, so it gets its
        // game afterwards.
        _clock.Game = _driver.Game;
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        // Both loads wait for the server and end only while the game runs, so they are started
        // together and stepped for at most ten seconds.
        Task begun = Task.WhenAll(_driver.Find<UserCurrencyManager>().InitializeCurrency(), Shop.Initialize());
        _driver.StepUntil(() => begun.IsCompleted, 10);
    }

    ShopManager Shop => _driver.Find<ShopManager>();
    ServerAuthorityData Owned => _driver.Find<SaveLoadDataManager>().Server;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;
    /// <summary>
    /// Counts requests and not results, so a refused or lost draw counts, too. Free boxes are drawn
    /// with "gachaRoll" and are counted here as well.
    /// </summary>
    int Drawn => _driver.Server.Calls.Count(static call => call.Function is "gachaRoll" or "gameGachaRollCharacter");
    SummonPage Page => _driver.Find<SummonPage>();
    FreeBoxOffer Box => _driver.Find<FreeBoxOffer>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The answer takes a second, so the second press falls into the wait for the first. Ten
    /// crystals pay for exactly one draw of ten.
    /// </summary>
    [Theory]
    [InlineData("equipment")]
    [InlineData("heroes")]
    public void Two_quick_presses_are_one_draw(string what)
    {
        Open();
        SummonOffer offer = Page.sections.content.Object.Find(what).GetInChildren<SummonOffer>();
        _driver.Server.DelaySeconds = 1;
        _driver.Click(offer.ten);
        offer.ten.Press().Watch("a second press");
        _driver.Run(0.6f);
        // After 0.6 of the 1 second the button has to be waiting still, or the second press would
        // have tested nothing.
        Assert.True(offer.ten.IsWaiting);
        PopupUI show = what == "heroes" ? Popups.Get<GachaResultPopup>() : Popups.Get<EquipGachaResultPopup>();
        _driver.StepUntil(() => show.IsOpen, 10);
        _driver.Server.DelaySeconds = 0;
        _driver.Run(1);
        // One request, a button that is free again, and 10 - 10 = 0 crystals.
        Assert.Equal((1, false, 0), (Drawn, offer.ten.IsWaiting, Owned.crystalStones));
    }

    /// <summary>He would pay for both, and see only what the later one has brought.</summary>
    [Theory]
    [InlineData("equipment", 1)]
    [InlineData("heroes", 1)]
    [InlineData("heroes", 10)]
    public void Pressing_the_other_button_while_a_draw_is_under_way_pays_for_no_second_one(string what, int count)
    {
        // One more crystal makes 11, enough for a draw of ten and a draw of one. With 10 the
        // second draw might be missing merely because it couldn't be paid.
        _driver.Ask(static _ =>
            UserCurrencyManager.Instance.PurchaseShopItemSecureAsync(nameof(ItemIDType.CrystalStone), 1)
        );
        Open();
        SummonOffer offer = Page.sections.content.Object.Find(what).GetInChildren<SummonOffer>();
        _driver.Server.DelaySeconds = 0.3f;
        _driver.Click(count == 1 ? offer.single : offer.ten);
        // The other button is clicked 0.1 seconds into an answer that takes 0.3.
        _driver.Run(0.1f);
        _driver.Click(count == 1 ? offer.ten : offer.single);
        _driver.Run(3);
        // A draw of one leaves 11 - 1 = 10 crystals and a draw of ten leaves 1. If both were paid,
        // there would be two requests and no crystals.
        Assert.Equal((1, 11 - count), (Drawn, Owned.crystalStones));
    }

    /// <summary>
    /// The purse is known here and holds too little, so the press must lead to the exchange and
    /// send no draw.
    /// </summary>
    [Theory]
    [InlineData("equipment")]
    [InlineData("heroes")]
    public void Whoever_lacks_stones_for_a_draw_is_asked_how_many_to_buy(string what)
    {
        Open();
        SummonOffer offer = Page.sections.content.Object.Find(what).GetInChildren<SummonOffer>();
        Owned.crystalStones = 8;
        // Writing to the save alone tells nobody, so the change is announced for the label to take
        // the "dear" style.
        _driver.Find<ItemManager>().NotifyItemCountChanged(ItemIDType.CrystalStone, 8);
        Assert.Equal(
            "Summon 10\n<size=145%><sprite=icons/crystal-stone> <style=dear>10</style></size>",
            offer.ten.label.Object.Get<Text>().Value
        );
        _driver.Click(offer.ten);
        _driver.Run(0.6f);
        // The popup offers just what is missing: 10 - 8 = 2.
        Assert.Equal(
            (true, 10 - 8, 0),
            (Popups.Get<ExchangeConfirmPopupUI>().IsOpen, Popups.Get<ExchangeConfirmPopupUI>().Quantity, Drawn)
        );
    }

    /// <summary>He has paid for it, and can't pay again.</summary>
    /// <param name="wantsOne">He first tries to draw one more, which he can't pay.</param>
    [Theory]
    [InlineData("equipment")]
    [InlineData("heroes")]
    [InlineData("equipment", true)]
    [InlineData("heroes", true)]
    public void What_the_last_stones_have_drawn_is_shown_although_its_answer_was_lost(
        string what,
        bool wantsOne = false
    )
    {
        Open();
        SummonOffer offer = Page.sections.content.Object.Find(what).GetInChildren<SummonOffer>();
        // Equipment and heroes are drawn by different functions, so both are named and one test
        // serves both.
        _driver.Server.Troubled = ["gachaRoll", "gameGachaRollCharacter"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(offer.ten);
        // The message comes when the game has given up on the answer, which may take many seconds.
        _driver.StepUntil(() => _driver.Message.Length > 0, 60);
        _driver.Ask(static _ => UserCurrencyManager.Instance.Currencies.Read());
        // The server has carried out the draw, although its answer never came: all ten crystals
        // are gone.
        Assert.Equal(0, Owned.crystalStones);
        _driver.Run(1);
        if (wantsOne)
        {
            // No crystal is left, so this press leads to the exchange. Closing it must not make
            // the game forget the draw that is still owed.
            _driver.Click(offer.single);
            _driver.Run(5);
            Popups.Get<ExchangeConfirmPopupUI>().Close();
            _driver.Run(1);
        }
        _driver.Click(offer.ten);
        PopupUI show = what == "heroes" ? Popups.Get<GachaResultPopup>() : Popups.Get<EquipGachaResultPopup>();
        // With no crystals a new draw is impossible, so a result that opens now can only be the
        // one that was lost.
        _driver.StepUntil(() => show.IsOpen, 10);
    }

    /// <summary>He has been given them a moment ago, and would pay for what he owns.</summary>
    [Fact]
    public void Stones_that_are_not_counted_yet_are_drawn_with_and_not_bought_again()
    {
        Open();
        SummonOffer offer = Page.sections.content.Object.Find("equipment").GetInChildren<SummonOffer>();
        // The save says 8, but after this the game no longer takes that number as known. The
        // server still has 10, so the draw succeeds, whereas a counted 8 leads to the exchange.
        _driver.ForgetBalances();
        Owned.crystalStones = 8;
        _driver.Click(offer.ten);
        _driver.Run(2);
        Assert.Equal((false, 1), (Popups.Get<ExchangeConfirmPopupUI>().IsOpen, Drawn));
    }

    /// <summary>For players who needn't watch advertisements, the box is open even while it rests.</summary>
    [Theory]
    [InlineData(0, 0, false, BoxFace.Open, "3 left today", "")]
    [InlineData(1, 14_709, false, BoxFace.Watch, "2 left today", "4 h 6 min")]
    [InlineData(1, 14_709, true, BoxFace.Open, "2 left today", "")]
    [InlineData(3, 14_709, true, BoxFace.Gone, "0 left today", "17 h")]
    public void The_free_box_has_four_faces(
        int opened,
        int restSeconds,
        bool needsNoAds,
        BoxFace face,
        string left,
        string time
    )
    {
        // The advertisements are replaced before the page opens. Their callbacks are then invoked
        // by the test, at the moment it chooses.
        SlowAds ads = SlowAds.For(_driver);
        Shop.ApplyMembershipCache(needsNoAds ? MembershipTimes.ForEver : 0, null, null, null);
        Tell(opened, restSeconds);
        Open();
        // 14,709 seconds are 4 h 5 min 9 s, and a begun minute counts whole, so 4 h 6 min is
        // shown. Once all three boxes are opened, the time shown is 17 h and no longer follows
        // from that rest.
        Assert.Equal(
            (left, time.Length > 0, time.Length > 0),
            (Box.left.Value, Box.time.Object.IsOn, Box.belt.Object.IsOn)
        );
        if (time.Length > 0)
            Assert.Equal(time, Box.timeText.Value);
        Assert.Equal((face == BoxFace.Watch, face == BoxFace.Open), (Box.watch.Object.IsOn, Box.open.isPressable));
        if (face == BoxFace.Gone)
            return;
        Button button = face == BoxFace.Watch ? Box.watch : Box.open;
        _driver.Click(button);
        // The button is pressed twice and the reward is told twice, yet one box may be drawn. The
        // callbacks may be null, since an open box starts no advertisement.
        button.Press();
        _driver.Run(0.2f);
        ads.Reward?.Invoke();
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        _driver.Run(0.8f);
        Assert.Equal((1, true), (Drawn, Popups.Get<RewardPopup>().IsOpen));
    }

    /// <summary>He would never see what it held, and watch an advertisement for the next.</summary>
    /// <param name="before">How many he has opened today. There are three, and all but the first cost one.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void A_free_box_whose_answer_was_lost_is_shown_with_the_next_press(int before)
    {
        SlowAds ads = SlowAds.For(_driver);
        // The boxes opened earlier are real ones on the server: the first without an
        // advertisement, the later ones with it.
        for (int i = 0; i < before; i++)
            Assert.NotNull(_driver.Ask(_ => GachaManager.Instance.RequestFreeGachaRewards(false, viaAd: i > 0)));
        Open();
        _driver.Server.Troubled = ["gachaRoll"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(before > 0 ? Box.watch : Box.open);
        _driver.Run(0.2f);
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        // Emptied so that the check at the end can tell whether the next press has started another
        // advertisement.
        ads.Reward = null;
        _driver.StepUntil(() => _driver.Message.Length > 0, 60);
        _driver.Ask(_ => Shop.Box.Read());
        _driver.Run(1);
        // The box is now open also in the case of two earlier ones, where an advertisement had to
        // be watched before the answer was lost.
        _driver.Click(Box.open);
        _driver.Run(1);
        // The count grows by one and not by two, so the second press has brought the lost box and
        // no further one.
        Assert.Equal((null, true, before + 1), (ads.Reward, Popups.Get<RewardPopup>().IsOpen, Shop.Box.OpenedToday));
        // After the first box the next one costs an advertisement. After the third none is left,
        // so there is nothing to watch.
        Assert.Equal(before == 0, Box.watch.Object.IsOn);
    }

    [Fact]
    public void Keys_open_the_last_free_box_and_stay_in_the_shop()
    {
        Tell(2, 0);
        _driver.Press(Key.Space);
        Open();
        Assert.Equal(Box.open, KeyCursor.Instance.Offered);
        // Told while the page is open: the last box can still be opened, and whatever asks for the
        // status after that draw learns that none is left.
        Tell(3, 21_000);
        // The first press opens the box, the second one takes its gifts, and the third one is one too many.
        for (int press = 0; press < 3; press++)
        {
            _driver.Press(Key.Space);
            _driver.Run(1.5f);
            Assert.Equal(press == 0, Popups.Get<RewardPopup>().IsOpen);
        }
        Assert.Equal((1, false, true), (Drawn, Box.open.isPressable, Popups.Get<ShopUI>().IsOpen));
    }

    /// <summary>
    /// The draw of ten is reached before that of one, since a player who goes on pressing has come for ten.
    /// </summary>
    [Fact]
    public void Keys_come_to_the_draws_by_way_of_their_odds()
    {
        _driver.Press(Key.Space);
        Open();
        _driver.Run(1);
        SummonOffer offer = Page.sections.content.Object.Find("equipment").GetInChildren<SummonOffer>();
        foreach ((Key key, Component at) in new (Key, Component)[] { (Key.S, offer.odds), (Key.S, offer.ten) })
        {
            _driver.Press(key);
            _driver.Run(0.5f);
            Assert.Same(at.Object, KeyCursor.Instance.At?.Object);
        }
        // From below the draws lie nearer.
        foreach (Key key in (Key[])[Key.S, Key.S, Key.S, Key.W])
        {
            _driver.Press(key);
            _driver.Run(0.5f);
        }
        // The draws of the heroes lie nearer to whoever comes up from below, but the way must lead
        // to their odds first.
        SummonOffer heroes = Page.sections.content.Object.Find("heroes").GetInChildren<SummonOffer>();
        Assert.Same(heroes.odds, KeyCursor.Instance.At);
    }

    /// <summary>
    /// Closing the advertisement early is the player's own choice and brings no message. A failure
    /// does, and neither sends a draw.
    /// </summary>
    [Fact]
    public void An_ad_that_isnt_watched_to_its_end_opens_no_box()
    {
        SlowAds ads = OpenWithRestingBox();
        Watch(ads, () => ads.Closed());
        Assert.Equal((0, ""), (Drawn, _driver.Message));
        Watch(ads, () => ads.Failed());
        Assert.Equal((0, "The ad couldn't be loaded."), (Drawn, _driver.Message));
    }

    [Fact]
    public void A_box_that_the_server_refuses_says_so()
    {
        SlowAds ads = OpenWithRestingBox();
        // Set after the page was opened, because Tell also answers "gachaRoll" and would replace
        // this refusal.
        Answer("gachaRoll", """{"ok":false,"error":"ERR_SOMETHING"}""");
        Watch(ads, () => ads.Reward());
        Assert.Equal((1, "The box couldn't be opened."), (Drawn, _driver.Message));
    }

    [Fact]
    public void A_box_that_was_opened_on_another_device_is_gone()
    {
        SlowAds ads = OpenWithRestingBox();
        // The page was opened with one box used, so it still offers the advertisement. The draw is
        // refused, and the status read after that must bring the page to zero.
        Answer("gachaRoll", """{"ok":false,"error":"ERR_FREE_GACHA_DAILY_LIMIT"}""");
        Answer(
            "gachaGetFreeStatus",
            """{"opensUsedToday":3,"cooldownSeconds":21600"""
                + $$""","lastFreeGachaAtMs":{{_clock.GetUtcNow().ToUnixTimeMilliseconds()}}}"""
        );
        Watch(ads, () => ads.Reward());
        Assert.Equal((1, "You've opened all of today's boxes."), (Drawn, _driver.Message));
        Assert.Equal(("0 left today", false), (Box.left.Value, Box.pin.Object.IsOn));
    }

    [Fact]
    public void An_ad_that_fails_without_a_network_says_that_the_connection_is_missing()
    {
        SlowAds ads = OpenWithRestingBox();
        // The line goes missing after the page has loaded, so the same failure as in the test
        // above now gets the message about the connection.
        BackendEndpoints.SetRuntimeOverride("https://game.example");
        Game.Of<ServerConnection>().Network = static () => NetworkReach.None;
        Watch(ads, () => ads.Failed());
        Assert.Equal((0, "Please check your connection."), (Drawn, _driver.Message));
    }

    [Fact]
    public void After_enough_draws_a_piece_of_the_week_can_be_chosen()
    {
        // 200 draws of the 180 needed, so the choice is open from the start.
        Answer("gachaGetFreeStatus", """{"equipmentPickupEventCount":200,"equipmentPickupEventTarget":180}""");
        Open();
        WeeklyPieceOffer offer = _driver.Find<WeeklyPieceOffer>();
        Assert.Equal(
            ("2 d 12 h left", 13007, true),
            (offer.remainTime.Value, offer.pieces[0].Equipment?.Data.itemID, offer.choose.Object.IsOn)
        );
        // The offer is brought into view before it is clicked.
        Page.sections.Show(offer.Object.Get<Box>());
        _driver.Run(0.2f);
        _driver.Click(offer.choose);
        _driver.Run(0.6f);
        WeeklyPiecePopup choice = Popups.Get<WeeklyPiecePopup>();
        Button take = choice.take.Object.Get<Button>();
        _driver.Click(choice.choices[2]);
        Assert.True(take.isPressable);
        // A second click on the same piece takes the choice back, and without a choice nothing can
        // be taken.
        _driver.Click(choice.choices[2]);
        Assert.False(take.isPressable);
        _driver.Click(choice.choices[1]);
        Answer("gachaClaimEquipmentPickupEvent", """{"ok":false,"error":"ERR_ITEM_NOT_IN_ACTIVE_POOL"}""");
        _driver.Click(choice.take);
        _driver.Run(0.6f);
        // This refusal leaves the popup open but drops the choice, which is why the piece is
        // clicked again below.
        Assert.Equal(("A new week, new pieces!", true, false), (_driver.Message, choice.IsOpen, take.isPressable));
        Answer(
            "gachaClaimEquipmentPickupEvent",
            """{"ok":true,"grantedItemId":13006,"equipmentPickupEventCount":20,"equipmentPickupEventTarget":180}"""
        );
        _driver.Click(choice.choices[1]);
        _driver.Click(choice.take);
        _driver.Run(1);
        // 200 - 180 = 20 draws are left, below the target, so the page offers no further choice.
        Assert.Equal((false, true, false), (choice.IsOpen, Popups.Get<RewardPopup>().IsOpen, offer.choose.Object.IsOn));
    }

    /// <summary>
    /// Unlike the refusal in the test above, this one carries a count of 20 of 180. The game must
    /// take the count over even from a refusal, and close a popup that has nothing left to give.
    /// </summary>
    [Fact]
    public void A_piece_that_was_chosen_on_another_device_cant_be_chosen_again()
    {
        Answer("gachaGetFreeStatus", """{"equipmentPickupEventCount":200,"equipmentPickupEventTarget":180}""");
        Open();
        WeeklyPieceOffer offer = _driver.Find<WeeklyPieceOffer>();
        Page.sections.Show(offer.Object.Get<Box>());
        _driver.Run(0.2f);
        _driver.Click(offer.choose);
        _driver.Run(0.6f);
        WeeklyPiecePopup choice = Popups.Get<WeeklyPiecePopup>();
        Answer(
            "gachaClaimEquipmentPickupEvent",
            """{"ok":false,"error":"ERR_X","equipmentPickupEventCount":20,"equipmentPickupEventTarget":180}"""
        );
        _driver.Click(choice.choices[1]);
        _driver.Click(choice.take);
        _driver.Run(0.6f);
        Assert.Equal((false, false), (choice.IsOpen, offer.choose.Object.IsOn));
    }

    /// <summary>The week ends sixty hours after this test's noon.</summary>
    [Fact]
    public void The_last_minute_of_a_week_runs_by_the_second_and_then_there_are_other_pieces()
    {
        // One minute is left when the page is asked to open, and Open itself uses up one second of
        // it.
        _clock.Begin += TimeSpan.FromHours(60) - TimeSpan.FromMinutes(1);
        Open();
        WeeklyPieceOffer offer = _driver.Find<WeeklyPieceOffer>();
        string before = offer.remainTime.Value;
        _driver.Run(2);
        Assert.NotEqual(before, offer.remainTime.Value);
        _driver.Run(60);
        // 1 + 2 + 60 = 63 seconds have passed, three more than the week had. The new week shows
        // whole days again, and its first piece is 13005 instead of 13007.
        Assert.Equal(("7 d left", 13005), (offer.remainTime.Value, offer.pieces[0].Equipment?.Data.itemID));
    }

    /// <summary>Opens the shop for a player whose next free box only an advertisement opens.</summary>
    SlowAds OpenWithRestingBox()
    {
        SlowAds ads = SlowAds.For(_driver);
        Tell(opened: 1, restSeconds: 3600);
        Open();
        return ads;
    }

    /// <summary>Watches an advertisement until it ends in this way. The next one can be watched afterwards.</summary>
    void Watch(SlowAds ads, Action end)
    {
        _driver.Click(Box.watch);
        _driver.Run(0.2f);
        // While an advertisement runs, the button must not start another.
        Assert.False(Box.watch.isPressable);
        end();
        // Closing follows whatever the end was. The callback may be gone by then, hence the
        // question mark.
        ads.Closed?.Invoke();
        _driver.StepUntil(() => Box.watch.isPressable, 3);
        _driver.Run(0.5f);
    }

    void Open()
    {
        // The second after this lets the page open and take in what the server tells.
        Hub.OpenShop();
        _driver.Run(1);
    }

    /// <summary>
    /// From now on the server tells how many free boxes were opened today, and how long the next one rests.
    /// </summary>
    void Tell(int opened, int restSeconds)
    {
        const int WholeRestSeconds = 21_600;
        // The server tells when the last box was opened and not how long is left. For a rest of
        // 3,600 seconds that was 21,600 - 3,600 = 18,000 seconds ago. Zero stands for no rest. The
        // moment is fixed here, so the rest shrinks as the clock goes on.
        long last =
            restSeconds > 0
                ? _clock.GetUtcNow().ToUnixTimeMilliseconds() - (WholeRestSeconds - restSeconds) * 1000L
                : 0;
        Answer(
            "gachaGetFreeStatus",
            $$"""{"opensUsedToday":{{opened}},"cooldownSeconds":{{WholeRestSeconds}},"lastFreeGachaAtMs":{{last}}}"""
        );
        // Every box holds 20 star gems from now on. A test that wants another answer to
        // "gachaRoll" has to give it after this call.
        Answer("gachaRoll", """{"ok":true,"results":[{"rewardType":"Currency","rewardKey":"StarGem","amount":20}]}""");
    }

    /// <summary>
    /// Copies the answers given so far, so those for other functions stay and one for the same
    /// function is replaced. The text goes in as data under an outer "ok", so a refusal of the game
    /// is an "ok":false inside it.
    /// </summary>
    void Answer(string function, string told) =>
        _driver.Server.Instead = new Dictionary<string, string>(
            _driver.Server.Instead ?? new Dictionary<string, string>()
        )
        {
            [function] = $$"""{"ok":true,"data":{{told}}}""",
        };

    public enum BoxFace
    {
        /// <summary>
        /// It opens without an advertisement.
        /// </summary>
        Open,

        /// <summary>An advertisement opens it.</summary>
        Watch,

        /// <summary>All boxes of today were opened.</summary>
        Gone,
    }
}
