/*
 * Plays purchases through a game run by GameDriver against OwnServer in trial store mode, and
 * checks gems, popups, messages and open orders afterwards. The constructor starts a signed-in
 * game and notes its gems, so later amounts are compared as differences from that number. A test
 * usually calls Buy, which starts the purchase and answers the TrialStorePopup, then steps game
 * time until a condition holds. Failures are staged through _driver.Server by naming a request in
 * Troubled and setting how many requests or answers get lost. Restart replaces the driver but
 * keeps _files and _server, so what was paid can be found again, while KeepTime swaps in a fresh
 * server as well.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>From the tap to the goods, with our own server's store.</summary>
public sealed class StorePurchaseTests : IDisposable
{
    /// <summary>The star gems in a pack. The first one of each size holds twice as much.</summary>
    const int Pack = 20,
        FirstPack = 2 * Pack,
        LargeFirstPack = 2 * 120;
    /// <summary>
    /// The two messages are compared as English text, so a test that reads them needs a driver
    /// started with language "en".
    /// </summary>
    const string Gems = "shinecrystal_20",
        Membership = "mining_membership_28d",
        Delayed = "We couldn't check the purchase yet. Nothing is lost, and we'll try again.",
        NotForSale = "This isn't for sale right now.";

    /// <summary>
    /// Outlives the single driver: Start and Restart hand the same files to the next game, as a
    /// device would after a kill.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server = new(store: StoreMode.Trial);
    /// <summary>
    /// Read once, after the first start. It is also used for other accounts and fresh servers, so
    /// it relies on a new account beginning with the same number of gems.
    /// </summary>
    readonly int _gemsAtFirst;
    /// <summary>
    /// Replaced whenever a test starts the game anew. Lambdas and the properties below read the
    /// field when they run, so they follow the current game.
    /// </summary>
    GameDriver _driver;

    public StorePurchaseTests()
    {
        // Start has already set the field, because Prepare works through it. The assignment here
        // shows the compiler that the non-nullable field is set.
        _driver = Start();
        _gemsAtFirst = StarGems;
    }

    /// <summary>
    /// Fetched through Instance on each use and not kept, since a restart in the middle of a test
    /// brings another game.
    /// </summary>
    static IAPManager Store => IAPManager.Instance;
    static int StarGems => UserCurrencyManager.Instance.StarGem;
    static bool IsCovered => PopupCanvasManager.Instance.loading.loadingPopup.Object.IsOn;
    /// <summary>
    /// Null both when there is no popup in the scene and when it is there but closed, so a null
    /// check asks whether the player sees a reward.
    /// </summary>
    RewardPopup? Rewards => _driver.Game.Scenes.Find<RewardPopup>() is { IsOpen: true } popup ? popup : null;

    public void Dispose()
    {
        // The game goes before the server that it still talks to.
        _driver.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void What_was_paid_is_shown_once_and_gone_from_the_store()
    {
        // A product that is on sale has a price text, and an unknown one gives "-" instead of
        // failing.
        Assert.Equal(("Trial", "-"), (Store.GetLocalizedPrice(Gems), Store.GetLocalizedPrice("nothing")));
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => Rewards is not null, 5);
        Assert.Equal(
            (_gemsAtFirst + FirstPack, $"x{FirstPack}"),
            (StarGems, Rewards.itemsParent.Object.GetInChildren<RewardSlot>().Object.GetInChildren<Text>().Value)
        );
        // The gems come before the order is closed, so this waits for the game to drop the order
        // before the server's own list is checked.
        _driver.StepUntil(() => !Store.HasPendingFetchedOrderForProduct(Gems), 5);
        Assert.Empty(Open());
        _driver.Click(Rewards.confirmButton);
        _driver.Run(1);
        // The doubled first pack is used up by now: 40 gems came before and 20 come here, 60 in
        // all.
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack + Pack, 5);
    }

    [Fact]
    public void Whoever_cancels_has_paid_nothing()
    {
        Buy(Gems, TrialAnswer.Cancel);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        Assert.EndsWith("You paid nothing.", _driver.Message);
        // Cancelling must leave no order behind and must also lift the loading cover, or the
        // player couldn't go on.
        Assert.Equal((_gemsAtFirst, false, false), (StarGems, Store.HasPendingFetchedOrderForProduct(Gems), IsCovered));
    }

    /// <summary>The title has no popups, neither for the question nor for a message.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_purchase_that_loses_its_scene_keeps_no_other_waiting(float seconds)
    {
        // Purchase is called without Buy because the question has to stay unanswered when its
        // scene goes away.
        Store.Purchase(Gems);
        // With 0 the scene goes before the game has run on after the call. With 1 the question has
        // had a second to open.
        _driver.Run(seconds);
        LoseScene();
        _driver.Game.Scenes.Load("ground");
        _driver.Run(1);
        Buy(Gems, TrialAnswer.Pay);
        // The amount is 40 and not 20, so the abandoned attempt hasn't used up the doubled first
        // pack.
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 5);
    }

    /// <summary>A game that starts after it was killed asks for its open orders while it shows the title.</summary>
    [Fact]
    public void What_comes_without_a_scene_is_shown_in_the_next()
    {
        Buy(Gems, TrialAnswer.LoseAnswer);
        _driver.Run(1);
        LoseScene();
        // The gems are credited in the bare scene, where no popup can open. The reward has to be
        // kept until "ground" is loaded.
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 60);
        _driver.Run(1);
        _driver.Game.Scenes.Load("ground");
        _driver.StepUntil(() => Rewards is not null, 5);
    }

    /// <param name="brought">How many gems the next start of the game brings.</param>
    [Theory]
    [InlineData(TrialAnswer.Later, 0)]
    [InlineData(TrialAnswer.LoseAnswer, FirstPack)]
    public void Whoever_doesnt_pay_at_once_is_told_so(TrialAnswer answer, int brought)
    {
        Buy(Gems, answer);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        Assert.EndsWith(Delayed, _driver.Message);
        Assert.Equal((_gemsAtFirst, true, false), (StarGems, Store.HasPendingFetchedOrderForProduct(Gems), IsCovered));
        // With Later nothing is paid yet, so the restart brings 0. With LoseAnswer the payment
        // went through and only the game didn't hear of it, so the restart brings 40.
        Restart();
        Assert.Equal(_gemsAtFirst + brought, StarGems);
    }

    [Fact]
    public void What_was_paid_comes_although_the_first_question_for_it_is_lost()
    {
        Buy(Gems, TrialAnswer.LoseAnswer);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        // The trouble is set in the callback because Restart signs in and opens the store right
        // after it. Set later, it would miss the first storeGetOrders.
        Restart(() =>
        {
            _driver.Server.Troubled = ["storeGetOrders"];
            _driver.Server.LostRequests = 1;
        });
        // Shows that the loss really struck: without it the gems would be here already, as they
        // are after a plain restart. The next line then waits for the game to ask again.
        Assert.Equal(_gemsAtFirst, StarGems);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 60);
    }

    /// <summary>The message says that the game tries again.</summary>
    [Fact]
    public void What_was_paid_comes_although_the_server_gives_no_answer_at_first()
    {
        _driver.Server.Troubled = ["gameIapVerifyPurchase"];
        // Practically endless, so the server stays silent until the count is set back to 0 below.
        _driver.Server.LostRequests = int.MaxValue;
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => _driver.Message.EndsWith(Delayed, StringComparison.Ordinal), 90);
        _driver.Server.LostRequests = 0;
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 60);
        _driver.StepUntil(() => !Store.HasPendingFetchedOrderForProduct(Gems), 5);
        // Another minute gives a leftover retry the time to grant the pack again. The gems must
        // stay at 40 more than at first.
        _driver.Run(60);
        Assert.Equal((_gemsAtFirst + FirstPack, 0), (StarGems, Open().Count));
    }

    /// <summary>The server says then that it was given before, but nobody has told the player.</summary>
    /// <param name="lost">After three, the game tries again by itself half a minute later.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void What_was_paid_is_shown_also_when_its_answer_is_lost(int lost)
    {
        _driver.Server.Troubled = ["gameIapVerifyPurchase"];
        // LostAnswers differs from LostRequests: the server has done the work and only its reply
        // goes missing, so the retry meets a purchase that was already granted.
        _driver.Server.LostAnswers = lost;
        Buy(Gems, TrialAnswer.Pay);
        // Long enough for three lost answers, the pause of half a minute and the try after it.
        _driver.StepUntil(() => Rewards is not null, 150);
        Assert.Equal(
            $"x{FirstPack}",
            Rewards.itemsParent.Object.GetInChildren<RewardSlot>().Object.GetInChildren<Text>().Value
        );
    }

    /// <summary>The game was killed before it could hear of the order, and hasn't asked the store yet.</summary>
    [Fact]
    public void Nobody_reads_that_he_has_paid_nothing_who_has_just_paid_for_the_same()
    {
        // Pays directly at the server, past IAPManager, so the game holds no trace of this order
        // when the purchase below begins.
        _driver.Ask(ct => BackendClients.Store.PayAsync(new() { productId = Gems }, ct));
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        Assert.EndsWith(Delayed, _driver.Message);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 5);
    }

    [Fact]
    public void What_was_paid_is_shown_once_also_when_each_request_arrives_twice()
    {
        _driver.Server.IsDouble = true;
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => Rewards is not null, 5);
        _driver.Run(1);
        _driver.Click(Rewards.confirmButton);
        // The popup was confirmed above, so any reward that shows after this minute would be a
        // second one. Null for Rewards and only 40 gems rule that out.
        _driver.Run(60);
        Assert.Equal((null, _gemsAtFirst + FirstPack), (Rewards, StarGems));
    }

    [Fact]
    public void Each_of_two_orders_that_are_given_at_once_is_read()
    {
        // Both orders are paid but unheard of, so they are still open when the game asks for them
        // again.
        Buy(Gems, TrialAnswer.LoseAnswer);
        _driver.Run(1);
        Buy("shinecrystal_120", TrialAnswer.LoseAnswer);
        List<string> read = [];
        // The third argument acts between the checks: it lets a second pass, reads the open popup
        // and confirms it, which makes room for the next. Two rewards merged into one popup, or
        // one replacing the other, would leave the count at 1 and the wait would run out.
        _driver.StepUntil(
            () => read.Count == 2,
            60,
            () =>
            {
                _driver.Run(1);
                if (Rewards is not { } rewards)
                    return;
                read.Add(rewards.itemsParent.Object.GetInChildren<RewardSlot>().Object.GetInChildren<Text>().Value);
                _driver.Click(rewards.confirmButton);
            }
        );
        Assert.Equal([$"x{FirstPack}", $"x{LargeFirstPack}"], read);
    }

    /// <summary>The package was paid before the game was closed, and its line loses the list of packages.</summary>
    [Fact]
    public void What_was_paid_is_shown_though_the_packages_cannot_be_read()
    {
        // The list has to be loaded here, while the server still gives it, so that the package can
        // be bought at all. Only the list after the restart is lost.
        _driver.Ask(static _ => Store.ReloadPackageCatalogAsync(forceRefresh: true));
        Buy("package_daily_gems", TrialAnswer.LoseAnswer);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        Restart(() =>
        {
            _driver.Server.Troubled = ["gameIapGetPackageCatalog"];
            _driver.Server.LostRequests = 1;
        });
        _driver.StepUntil(() => Rewards is not null, 60);
    }

    /// <summary>If he closed the game before he has seen them, nothing would tell him of them any more.</summary>
    [Fact]
    public void Gems_that_were_paid_are_shown_at_once_however_long_the_packages_take()
    {
        Buy(Gems, TrialAnswer.LoseAnswer);
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        Restart(() =>
        {
            _driver.Server.Troubled = ["gameIapGetPackageCatalog"];
            // Far beyond the 65 seconds that are waited below, so the popup can't have waited for
            // the list of packages.
            _driver.Server.DelaySeconds = 1000;
        });
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 60);
        _driver.StepUntil(() => Rewards is not null, 5);
    }

    [Fact]
    public void What_is_paid_later_comes_by_itself()
    {
        // The payment falls due by the server's clock, so that clock has to move with the steps of
        // the game.
        KeepTime();
        Buy(Gems, TrialAnswer.Later);
        // After about 25 seconds the order is still unpaid, and 10 seconds later it must be paid,
        // granted and closed without the player doing anything.
        _driver.Run(25);
        Assert.Equal(_gemsAtFirst, StarGems);
        _driver.Run(10);
        Assert.Equal((_gemsAtFirst + FirstPack, false), (StarGems, Store.HasPendingFetchedOrderForProduct(Gems)));
    }

    [Fact]
    public void An_order_that_isnt_paid_yet_keeps_no_other_waiting()
    {
        KeepTime();
        Buy(Gems, TrialAnswer.Later);
        _driver.Run(20);
        // Started while the first order still waits for its payment. After 15 more seconds both
        // must have arrived, 40 and 240 gems, so neither held up the other.
        Buy("shinecrystal_120", TrialAnswer.LoseAnswer);
        _driver.Run(15);
        Assert.Equal(_gemsAtFirst + FirstPack + LargeFirstPack, StarGems);
    }

    [Fact]
    public void Going_back_cancels_the_purchase()
    {
        Store.Purchase(Gems);
        _driver.StepUntil(() => _driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 5);
        _driver.Run(0.4f);
        // Pressed while the question is open. It must count as an answer, or the cover would stay
        // and the next purchase would be refused.
        _driver.Press(Key.Escape);
        _driver.Run(0.5f);
        Assert.Equal((false, false), (IsCovered, Store.HasPendingFetchedOrderForProduct(Gems)));
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 5);
    }

    [Fact]
    public void A_game_that_was_killed_before_it_confirmed_gets_it_once()
    {
        _driver.Server.Troubled = ["storeConfirm"];
        // More losses than this short run can use up, so the order is granted but stays open until
        // the game is killed.
        _driver.Server.LostRequests = 100;
        Buy(Gems, TrialAnswer.Pay);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack, 5);
        Restart();
        // The order comes back after the restart, but its gems are already in the balance. It must
        // be neither added nor shown again, only confirmed.
        Assert.Equal((_gemsAtFirst + FirstPack, null), (StarGems, Rewards));
        _driver.StepUntil(() => !Store.HasPendingFetchedOrderForProduct(Gems), 5);
        Assert.Empty(Open());
    }

    /// <summary>
    /// The two cases lose the answer at different points: after the goods were granted to the
    /// payer, or after the payment and before the game knows of an order.
    /// </summary>
    [Theory]
    [InlineData("gameIapVerifyPurchase")]
    [InlineData("storePay")]
    public void Goods_stay_with_the_account_that_paid(string lost)
    {
        string payer = AuthRuntimeContext.Uid;
        _driver.Server.Troubled = [lost];
        _driver.Server.LostAnswers = 1;
        Buy(Gems, TrialAnswer.Pay);
        _driver.Run(1);
        // Signing out before Restart signs in makes that a different account, which the next line
        // checks.
        Restart(static () => AuthManager.Instance.SignOut());
        Assert.NotEqual(payer, AuthRuntimeContext.Uid);
        _driver.Run(20);
        // The second account must notice nothing of the payer's order: no gems, no pending order
        // and no message.
        Assert.Equal(
            (_gemsAtFirst, false, ""),
            (StarGems, Store.HasPendingFetchedOrderForProduct(Gems), _driver.Message)
        );
        Assert.Empty(Open());
        // The other account can buy something meanwhile.
        Buy("shinecrystal_120", TrialAnswer.Pay);
        // The other account gets its own doubled first pack, 240 gems, whatever the payer has
        // bought.
        _driver.StepUntil(() => StarGems == _gemsAtFirst + LargeFirstPack, 5);

        // Signs the payer in before Restart does its own sign-in. The balance is then 40 above the
        // start, without the other account's 240, and the open order is closed.
        Restart(() => _driver.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(payer, ct)));
        _driver.StepUntil(() => StarGems == _gemsAtFirst + FirstPack && Open().Count == 0, 5);
    }

    [Fact]
    public void One_purchase_at_a_time_and_each_ends_only_its_own()
    {
        // Leaves an older paid order that the game will find later, while the purchase of Gems
        // below is still being checked.
        Buy("shinecrystal_120", TrialAnswer.LoseAnswer);
        _driver.Run(4);
        _driver.Server.Troubled = ["gameIapVerifyPurchase"];
        // Loses the first check of the purchase below, which keeps it unfinished and the screen
        // covered for the steps that follow.
        _driver.Server.LostRequests = 1;
        Buy(Gems, TrialAnswer.Pay);
        _driver.Run(0.5f);
        // Not Buy, because no question may open here: the purchase is turned away with a message
        // while the other is under way.
        Store.Purchase("shinecrystal_600");
        _driver.Run(0.2f);
        Assert.Equal((Delayed, true), (_driver.Message, IsCovered));
        // The older order is settled meanwhile.
        Store.Store.FetchPurchases();
        _driver.StepUntil(() => StarGems == _gemsAtFirst + LargeFirstPack, 5);
        // The older order has brought its 240 gems, but the cover belongs to the purchase of Gems
        // and may go only with that one, 40 gems later.
        Assert.True(IsCovered);
        _driver.StepUntil(() => StarGems == _gemsAtFirst + LargeFirstPack + FirstPack, 40);
        _driver.Run(0.1f);
        Assert.False(IsCovered);
    }

    [Fact]
    public void A_pass_is_remembered_over_a_killed_game()
    {
        string told = "";
        // The product has spaces around it on purpose, and the purchase must work all the same.
        Store.PurchaseBattlePass("stage_clear_main_001", " battlepass_premium_stage_clear ");
        Answer(TrialAnswer.LoseAnswer);
        _driver.Run(0.5f);
        // Subscribed before the sign-in, because the order is found and the event raised while
        // Restart is still running.
        Restart(() => IAPManager.BattlePassPurchaseSucceeded += pass => told = pass);
        Assert.Equal("stage_clear_main_001", told);
        _driver.Ask(_ => ShopManager.Instance.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true));
        // The remembered pass must be cleared once its order is settled, or it could be taken for
        // the pass of a later order.
        Assert.Equal("", Game.Of<KeyValueStore>().GetText("iap.pending_battle_pass.pass_id"));
        Store.PurchaseBattlePass("stage_clear_main_001", "battlepass_premium_stage_clear");
        _driver.Run(0.2f);
        Assert.Equal(NotForSale, _driver.Message);
    }

    /// <summary>Only the last pass that he wanted is remembered, but the server knows what each order is for.</summary>
    [Fact]
    public void Two_passes_that_are_paid_later_are_both_opened()
    {
        KeepTime();
        List<string> told = [];
        IAPManager.BattlePassPurchaseSucceeded += told.Add;
        // The second pass is ordered while the first is still unpaid, so the two orders are open
        // side by side.
        foreach (
            (string pass, string product) in ((string, string)[])
                [("astra_pass_1", "battlepass_premium_astra_1"), ("mine_pass_01", "battlepass_premium_mine_1")]
        )
        {
            Store.PurchaseBattlePass(pass, product);
            Answer(TrialAnswer.Later);
            _driver.Run(1);
        }
        _driver.Run(40);
        // Sorted before comparing, so the test doesn't depend on which order is settled first.
        Assert.Equal(["astra_pass_1", "mine_pass_01"], told.Order());
    }

    [Fact]
    public void Members_get_their_letter_at_once()
    {
        string told = "";
        IAPManager.MembershipPurchaseSucceeded += product => told = product;
        Buy("fullness_membership_28d", TrialAnswer.Pay);
        _driver.StepUntil(() => ShopManager.Instance.IsFullnessActive, 5);
        Assert.Equal("fullness_membership_28d", told);
        // Asks with forceRefresh, so a list of letters read before the purchase can't answer.
        Assert.Contains(_driver.Ask(_ => MailService.GetInboxAsync(forceRefresh: true)), letter =>
            letter.id.StartsWith("membership_fullness_", StringComparison.Ordinal)
        );
    }

    /// <summary>Otherwise the server would check it as an ordinary package.</summary>
    [Theory]
    [InlineData(28, true)]
    [InlineData(0, false)]
    public void Content_alone_adds_a_membership(int days, bool isRenewable)
    {
        const string Product = "fishing_membership";
        Content content = GameDriver.ReadContent();
        // Added before the start, since the game gets its content there. A membership of 0 days
        // still counts as a membership but can't be renewed.
        content.Get<Economy>(Economy.ResourceName).memberships.Add(new() { product = Product, days = days });
        using GameDriver driver = GameDriver.Start("ground", content: content);
        Assert.Equal(
            (true, isRenewable),
            (IAPManager.IsMembershipProduct(Product), IAPManager.IsRenewableMembership(Product))
        );
    }

    [Fact]
    public void The_end_of_advertisements_is_bought_once_and_for_ever()
    {
        Assert.True(HasToWatch());
        Buy(IAPManager.Product_AdRemoval, TrialAnswer.Pay);
        // Waits for the closed order too, so the restart tests what is stored for the account and
        // not an order that comes back.
        _driver.StepUntil(() => ShopManager.Instance.IsAdRemovalActive && Open().Count == 0, 5);
        Restart();
        Assert.Equal(
            (false, ShopManager.PermanentMembershipExpiry),
            (HasToWatch(), ShopManager.Instance.AdRemovalExpiresAt)
        );
        // Brings the game up to date on what is already bought. The second purchase is then
        // refused before any question opens.
        _driver.Ask(_ => ShopManager.Instance.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true));
        Store.Purchase(IAPManager.Product_AdRemoval);
        _driver.Run(0.5f);
        Assert.Equal(NotForSale, _driver.Message);

        // Syncs from the server by force first, so the answer doesn't rest on what the game
        // remembered.
        bool HasToWatch() =>
            _driver.Ask(async _ =>
            {
                await ShopManager.Instance.SyncMembershipFromCloudAsync(force: true);
                return ShopManager.Instance.Members.HasToWatch;
            });
    }

    [Fact]
    public void The_telemetry_hears_of_each_purchase_once()
    {
        (ToldEvents told, _) = BuyMembershipThatIsCheckedTwice();
        // Single fails on none as well as on two, which is what checks "once" although the
        // purchase was verified twice.
        ToldEvent milestone = told.Of(AnalyticsEvent.PremiumMonthly).Single();
        Assert.Equal(("membership", Membership), (milestone["product_type"], milestone["internal_product_id"]));
        ToldEvent sale = told.Of(AnalyticsEvent.IapPurchaseVerified).Single();
        // The transaction id ties both events to the same purchase. The product type is written
        // differently in the two.
        Assert.Equal(
            ("Membership", "XTS", milestone["transaction_id"]),
            (sale["product_type"], sale["currency"], sale["transaction_id"])
        );
    }

    [Fact]
    public void The_attribution_service_hears_of_each_purchase_once()
    {
        (ToldEvents told, ToldAttribution attribution) = BuyMembershipThatIsCheckedTwice();
        IReadOnlyDictionary<string, object> order = attribution
            .Events.Single(static one => one.Name == "airbridge.ecommerce.order.completed")
            .Told;
        // The attribution service must get the same transaction id as the telemetry, so that the
        // two can be matched.
        Assert.Equal(
            ("XTS", told.Of(AnalyticsEvent.IapPurchaseVerified).Single()["transaction_id"]),
            (order["currency"], order["transactionID"])
        );
        Assert.Equal(("Membership", "live"), (order["product_type"], order["release_channel"]));
        Assert.Equal(Membership, ((List<Dictionary<string, object>>)order["products"]).Single()["productID"]);
    }

    [Fact]
    public void A_closed_store_is_quiet()
    {
        // Starts without the trial store. Opening the store still succeeds, but nothing is for
        // sale.
        using var closed = GameDriver.Start("ground", language: "en");
        closed.SignIn();
        Assert.True(closed.Ask(_ => Store.TryOpenStoreAsync()));
        Assert.All((string[])[.. IAPManager.FixedCurrencyProductIds, IAPManager.Product_AdRemoval], product =>
            Assert.Equal(
                ("Not for sale", false),
                (Store.GetLocalizedPrice(product), Store.IsProductAvailableForPurchase(product))
            )
        );
        // An empty list counts as loaded, which differs from a list that couldn't be read.
        Assert.Equal(
            (true, 0),
            (Store.HasLoadedPackageCatalogForCurrentContext, Store.GetPackagesByCategory("daily").Count)
        );
        Store.Purchase(Gems);
        closed.Run(0.5f);
        Assert.Equal((NotForSale, false), (closed.Message, IsCovered));
        Assert.DoesNotContain(closed.Log.Warnings, static warning =>
            warning.Contains("[store]") || warning.Contains("[shop]")
        );
    }

    GameDriver Start()
    {
        // LastingServer lets _server go on after this driver is disposed, so accounts and orders
        // are there for the next one.
        _driver = GameDriver.Start("ground", files: _files, server: new LastingServer(_server), language: "en");
        _driver.SignIn();
        Prepare();
        return _driver;
    }

    /// <summary>The confirmation is lost, so the order comes back, and the server tells that it was granted.</summary>
    (ToldEvents, ToldAttribution) BuyMembershipThatIsCheckedTwice()
    {
        ToldEvents told = new();
        ToldAttribution attribution = new();
        // Started again because the journal has to be given at the start. The attribution service
        // is added before the sign-in, so it is there before any purchase.
        _driver.Dispose();
        _driver = GameDriver.Start("ground", files: _files, server: new LastingServer(_server), journal: new(told));
        _driver.Game.Add<IAttributionService>(attribution);
        _driver.SignIn();
        Prepare();
        _driver.Server.Troubled = ["storeConfirm"];
        _driver.Server.LostRequests = 1;
        Buy(Membership, TrialAnswer.Pay);
        _driver.StepUntil(() => told.Of(AnalyticsEvent.IapPurchaseVerified).Any(), 5);
        // An empty list means that the order came back after the lost confirmation and was checked
        // again, so callers count events only after both checks.
        _driver.StepUntil(() => Open().Count == 0, 90);
        return (told, attribution);
    }

    /// <summary>Leads to a scene without popups, as the title is.</summary>
    void LoseScene()
    {
        _driver.Game.Scenes.Define("bare", static () => SceneObject.Detached("Bare"));
        _driver.Game.Scenes.Load("bare");
        _driver.Run(1);
    }

    /// <summary>Begins anew with a server whose time is that of the game.</summary>
    void KeepTime()
    {
        _driver.Dispose();
        // Neither _files nor _server is passed on, so nothing from the first game remains. No
        // language is set either, so tests that use this don't compare messages.
        _driver = GameDriver.Start("ground", server: new OwnServer(store: StoreMode.Trial));
        _driver.SignIn();
        Prepare();
    }

    /// <summary>
    /// Needs a signed-in player. The save and the currency are loaded before the store opens,
    /// because open orders can add gems right away. The last second gives them time to do so.
    /// </summary>
    void Prepare()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.Ask(_ => UserCurrencyManager.Instance.InitializeCurrency());
        Assert.True(_driver.Ask(_ => Store.TryOpenStoreAsync()));
        _driver.Run(1);
    }

    /// <summary>Starts anew as after a kill: nothing is saved on the way out.</summary>
    void Restart(Action? first = null)
    {
        _driver.Dispose();
        _driver = GameDriver.Start("ground", files: _files, server: new LastingServer(_server), language: "en");
        // Runs when the new game exists but hasn't signed in, the one moment to set up trouble,
        // another account or a listener for what the sign-in and the store bring.
        first?.Invoke();
        _driver.SignIn();
        Prepare();
    }

    /// <summary>
    /// Returns once the question is answered, without waiting for the outcome, so callers have to
    /// step the game on themselves.
    /// </summary>
    void Buy(string product, TrialAnswer answer)
    {
        Store.Purchase(product);
        Answer(answer);
    }

    void Answer(TrialAnswer answer)
    {
        // The question opens some time after the call to Purchase, so it is waited for and only
        // then looked up and clicked.
        _driver.StepUntil(() => _driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 5);
        _driver.Run(0.4f);
        TrialStorePopup question = _driver.Find<TrialStorePopup>();
        _driver.Click(
            answer switch
            {
                TrialAnswer.Pay => question.pay,
                TrialAnswer.Later => question.later,
                TrialAnswer.LoseAnswer => question.loseAnswer,
                _ => question.cancel,
            }
        );
    }

    /// <summary>
    /// Asks the server itself, whereas HasPendingFetchedOrderForProduct tells only what the game
    /// knows. The two can differ while an answer is lost.
    /// </summary>
    List<StoreOrderFb> Open() => _driver.Ask(BackendClients.Store.GetOrdersAsync).orders;
}
