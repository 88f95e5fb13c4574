/*
 * Runs the purchase flow of the game against a scripted store and a scripted server. The usual
 * path is Open, then a purchase or an order told by the store, then the server's check, the
 * reward, the confirmation to the store, and the store's own word that it's confirmed. Each test
 * breaks or repeats a step and looks at the loading cover, the message, the calls to the store and
 * whether the product is still blocked. Answers are chosen by function name in _instead, and time
 * moves only when the driver runs.
 */
using Engine;
using OutGame.Auth;
using OutGame.IAP;
using Xunit;

/// <summary>What the game makes of a store that is late, silent, or says the same twice.</summary>
public sealed class StoreFaultTests : IDisposable
{
    const string Gems = "shinecrystal_20",
        Delayed = "We couldn't check the purchase yet. Nothing is lost, and we'll try again.",
        NotForSale = "This isn't for sale right now.";
    const string Granted =
        """{"ok":true,"data":{"status":"granted","ledgerId":"l","balances":[{"currency":"StarGem","amount":500}]}}""";

    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly ScriptedStore _store = new();
    /// <summary>
    /// The server holds this same dictionary, so an answer changed in the middle of a test counts
    /// from the next question on.
    /// </summary>
    readonly Dictionary<string, string> _instead = [];

    public StoreFaultTests()
    {
        // The store is put in place before the sign-in and before anything opens it.
        _driver.Game.Add<IStore>(_store);
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.Server.Instead = _instead;
    }

    static IAPManager Store => IAPManager.Instance;
    /// <summary>
    /// The loading cover is the gate of a purchase: while it's on, the player is waiting for an
    /// outcome.
    /// </summary>
    static bool IsCovered => PopupCanvasManager.Instance.loading.loadingPopup.Object.IsOn;
    IEnumerable<string> Bought => _store.Calls.Where(static call => call.StartsWith("buy", StringComparison.Ordinal));
    int Checks => _driver.Server.Calls.Count(static call => call.Function == "gameIapVerifyPurchase");

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_store_that_never_answers_lets_everybody_go_and_is_asked_again(bool connects)
    {
        // In the other row the store connects but never says that it has its products. Both kinds
        // of silence must end in the same way.
        if (!connects)
            _store.Connection = new TaskCompletionSource().Task;
        // Two callers and a purchase wait for the same opening, and all three have to be let go.
        Task<bool> first = Store.TryOpenStoreAsync(),
            second = Store.TryOpenStoreAsync();
        Store.Purchase(Gems);
        _driver.Run(1);
        Assert.True(IsCovered);
        // After 1 second the wait is still on; after 32 it has been given up. The tasks then end
        // normally with false rather than with an exception.
        _driver.Run(31);
        Assert.Equal(
            (true, true, false, Delayed),
            (
                first is { IsCompletedSuccessfully: true },
                second is { IsCompletedSuccessfully: true },
                IsCovered,
                _driver.Message
            )
        );
        Assert.False(_driver.Ask(_ => first) || _driver.Ask(_ => second) || Store.IsInitialized());

        _store.Connection = Task.CompletedTask;
        // Emptied so that the gems found below can only come from the second attempt.
        _store.Asked.Clear();
        Open();
        Assert.Contains(_store.Asked, static product => product.StoreId == Gems);
    }

    [Fact]
    public void A_store_that_answers_too_late_still_says_what_was_paid_before()
    {
        Task<bool> opening = Store.TryOpenStoreAsync();
        _driver.Run(31);
        Assert.False(_driver.Ask(_ => opening));
        // The opening has already been given up, yet the late products still make the store
        // usable, and open orders are asked for exactly once. Otherwise something paid earlier
        // would stay unnoticed.
        _store.Fetched();
        Assert.True(Store.IsInitialized());
        Assert.Single(_store.Calls, "orders?");
    }

    [Fact]
    public void Products_that_fail_leave_the_others_and_are_asked_for_again()
    {
        _instead["gameIapGetPackageCatalog"] = Catalog("""{"Id":"old"}""");
        Open();
        // The packs of fixed sizes, the end of advertisements, and "old".
        int asked = IAPManager.FixedCurrencyProductIds.Count + 2;
        Assert.Equal(asked, _store.Asked.Count);
        _instead["gameIapGetPackageCatalog"] = Catalog(
            """{"Id":"old"},{"Id":"new","StoreProductId":"s_new","ProductType":"NonConsumable"}"""
        );
        Reload();
        // Only the product that is new to the catalogue is asked for. It goes by its store id and
        // its own type, not by "new".
        Assert.Equal(new("s_new", StoreProductType.NonConsumable), _store.Asked[^1]);
        // A product already asked for isn't asked for again, so the count stays at one more than
        // before.
        Reload();
        Assert.Equal(asked + 1, _store.Asked.Count);
        // The failure makes this product unknown again, while the store stays open for the rest.
        // The next reload therefore asks once more, which gives the second extra request.
        _store.Fail("s_new");
        Assert.True(Store.IsInitialized());
        Reload();
        Assert.Equal(asked + 2, _store.Asked.Count);
    }

    [Fact]
    public void A_membership_that_the_server_tells_of_too_late_is_asked_for_too()
    {
        // The store opens while the catalogue doesn't name the membership; only the reload brings
        // it in.
        _instead["gameIapGetPackageCatalog"] = Catalog("");
        Open();
        _instead["gameIapGetPackageCatalog"] = Catalog($$"""{"Id":"{{IAPManager.Product_MiningMembership}}"}""");
        Reload();
        Assert.Equal(IAPManager.Product_MiningMembership, _store.Asked[^1].StoreId);
    }

    [Fact]
    public void When_all_products_fail_everybody_who_waits_is_told()
    {
        Task<bool> first = Store.TryOpenStoreAsync();
        Store.Purchase(Gems);
        _driver.Run(0.5f);
        // No product has arrived before this failure, so there is nothing to sell, and the waiting
        // purchase must end too instead of running into the time limit.
        _store.Fail(Gems);
        _driver.Run(0.5f);
        Assert.Equal((true, false, Delayed), (first.IsCompleted, IsCovered, _driver.Message));
    }

    [Fact]
    public void A_mistake_of_our_own_opens_the_gate_again()
    {
        Open();
        // Thrown from inside the store's Buy, after the cover has been put on. If the cover
        // stayed, the player couldn't go on.
        _store.Buying = static () => throw new InvalidOperationException("broken");
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        Assert.Equal(
            (false, Delayed, 1),
            (IsCovered, _driver.Message, _driver.Log.Errors.RemoveAll(static error => error.Contains("broken")))
        );
        _store.Buying = null;
        // The same product again: the cover shows that this purchase isn't turned away because of
        // the broken one.
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        Assert.True(IsCovered);
    }

    /// <summary>
    /// The store may leave out what it speaks of, or name a package that our server has stopped selling meanwhile.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(null, true)]
    [InlineData("", false)]
    [InlineData("s_new", false)]
    [InlineData("s_new", true)]
    public void A_purchase_that_comes_to_nothing_lets_the_player_buy_again(string? named, bool isDeferred)
    {
        _instead["gameIapGetPackageCatalog"] = Catalog("""{"Id":"new","StoreProductId":"s_new"}""");
        Open();
        Store.Purchase("new");
        _driver.Run(0.2f);
        Assert.True(IsCovered);
        // The package leaves the catalogue while its purchase is open, so "s_new" can no longer be
        // looked up there when the store names it.
        _instead["gameIapGetPackageCatalog"] = Catalog("");
        Reload();
        if (isDeferred)
            _store.Defer(new(named));
        else
            _store.Refuse(new(named), "no");
        Assert.False(IsCovered);
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        // The second purchase reaches the store only if the first no longer blocks it, whatever
        // name the store gave, even null.
        Assert.Equal(["buy s_new", "buy " + Gems], Bought);
    }

    [Fact]
    public void An_order_is_checked_once_however_often_the_store_speaks_of_it()
    {
        Open();
        _instead["gameIapVerifyPurchase"] = Granted;
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        var order = new StoreOrder(Gems, "t1");
        _store.Tell(order);
        // The same order comes once as news and once in the list of open orders. Checking it twice
        // could also give the reward twice, so there must be one check, one confirmation and 500
        // gems.
        _store.Tell(new StoreOrders([order], []));
        _driver.Run(0.5f);
        Assert.Equal((1, 500, false), (Checks, UserCurrencyManager.Instance.StarGem, IsCovered));
        Assert.Single(_store.Calls, "confirm t1");
        // Until the store has confirmed it, it can't be bought again.
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        Assert.Equal(Delayed, _driver.Message);
        // Only the store's own word frees the product, not the server's grant or the game's call
        // to confirm.
        _store.Confirmed(order);
        Assert.False(Store.HasPendingFetchedOrderForProduct(Gems));
    }

    /// <summary>The player has spent gems while the order was checked.</summary>
    [Fact]
    public void A_late_answer_to_an_order_brings_back_no_gems_that_were_spent_meanwhile()
    {
        Open();
        _instead["gameIapVerifyPurchase"] = Granted;
        _instead["walletGetBalances"] = Ok("""{"entries":[{"currency":"StarGem","amount":490}]}""");
        // Two questions of a second each: at 1.5 seconds the first is answered and the check is
        // still on its way.
        _driver.Server.DelaySeconds = 1;
        _store.Tell(new StoreOrder(Gems, "t1"));
        // What the first pack of a size brings is asked before.
        _driver.Run(1.5f);
        UserCurrencyManager.Instance.ApplyBalancesSnapshotFromServer(new() { ["StarGem"] = 490 });
        List<int> shown = [];
        // Listens only from here, after 490 has been set, so the list holds just what the late
        // answer causes. The grant speaks of 500, a balance from before the spending.
        UserCurrencyManager.Instance.OnStarGemChanged += shown.Add;
        _driver.StepUntil(() => _store.Calls.Contains("confirm t1"), 5);
        Assert.DoesNotContain(500, shown);
    }

    /// <summary>The server would take it for a question of the next account.</summary>
    [Fact]
    public void Nobody_is_asked_for_the_order_of_an_account_that_has_left()
    {
        Open();
        // With no usable answer the order stays unsettled, so it would be asked about again if the
        // account stayed.
        _instead["gameIapVerifyPurchase"] = "";
        _store.Tell(new StoreOrder(Gems, "t1"));
        _driver.StepUntil(() => Checks == 1, 5);
        _driver.Run(0.5f);
        AccountScopedCacheCoordinator.Enter("other");
        // Time enough for a repeated check to show itself; the count must still be 1.
        _driver.Run(10);
        Assert.Equal(1, Checks);
    }

    [Fact]
    public void An_unnamed_order_blocks_its_product_until_the_store_knows_of_none()
    {
        Open();
        // The order has no transaction number, so it can't be matched with one that the store
        // lists later.
        _store.Defer(new(Gems));
        // Neither null nor a failed fetch says that there are no orders, so the block stays. The
        // list with "t2" still names the product and keeps it too.
        _store.Tell((StoreOrders?)null);
        _store.Silent();
        _store.Tell(new StoreOrders([], [new(Gems, "t2")]));
        Assert.True(Store.HasPendingFetchedOrderForProduct(Gems));
        int news = 0;
        // Added only now, so the one change counted is that of the empty lists, which are a real
        // answer and lift the block.
        IAPManager.OnPendingOrderStateChanged += () => news++;
        _store.Tell(new StoreOrders([], []));
        Assert.Equal((false, 1), (Store.HasPendingFetchedOrderForProduct(Gems), news));
    }

    [Theory]
    // Without a receipt that can be read, the number of the transaction proves the payment.
    [InlineData("", "t", "t", "")]
    [InlineData("no receipt", "t", "t", "")]
    [InlineData(
        """{"Store":"GooglePlay","""
            + """ "Payload":"{\"json\":\"{\\\"purchaseToken\\\":\\\"p\\\",\\\"orderId\\\":\\\"o\\\"}\"}"}""",
        "t",
        "p",
        "o"
    )]
    [InlineData("""{"Store":"GooglePlay","Payload":"{\"json\":\"broken\"}"}""", "t", "t", "")]
    // Stores for tests take no money.
    [InlineData("""{"Store":"FakeStore","Payload":"{}"}""", "t", null, null)]
    [InlineData(
        """{"Store":"GooglePlay","Payload":"{\"json\":\"{}\",\"signature\":\"FakeSignature\"}"}""",
        "t",
        null,
        null
    )]
    [InlineData("", "", null, null)]
    public void Only_what_proves_a_payment_is_sent(string receipt, string transaction, string? token, string? order)
    {
        // Opened with the driver's own server. Only then is the instant one put in its place, so
        // that the body of the check can be read.
        Open();
        var server = new InstantServer();
        OutGame.Backend.FirebaseHttpClient.SetInstanceForTests(server);
        OutGame.Backend.BackendClients.SetIap(new OutGame.Backend.FirebaseIapBackendClient(server));
        _store.Tell(new StoreOrder(Gems, transaction, receipt));
        _driver.Run(0.2f);
        // If no such request was made, Find gives the default entry, whose body is null.
        string? body = server.Requests.Find(static request => request.Function == "gameIapVerifyPurchase").Body;
        if (token is null)
            Assert.Null(body);
        else
        {
            Assert.Contains($"\"purchaseToken\":\"{token}\"", body);
            Assert.Contains($"\"orderId\":\"{order}\"", body);
            // The key is made from the token alone, so the same payment has the same key each time
            // it is sent.
            string hash = Convert.ToHexStringLower(
                System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(token))
            );
            Assert.Contains($"\"idempotencyKey\":\"unity_google_{hash}\"", body);
        }
        // The product stays blocked in each row, whether its payment was sent or not.
        Assert.True(Store.HasPendingFetchedOrderForProduct(Gems));
    }

    /// <summary>
    /// The name of the pass is what stands between "pass_" and "_premium". The same pass twice
    /// counts as one and "other" is passed over, but two different passes or a blank name settle
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData("""["pass_a_premium","pass_a_premium","other"]""", "a")]
    [InlineData("""["pass_a_premium","pass_b_premium"]""", "")]
    [InlineData("""["pass__premium"]""", "")]
    [InlineData("""["pass_ _premium"]""", "")]
    public void A_pass_is_settled_only_when_the_server_names_exactly_one(string entitlements, string opened)
    {
        Open();
        string told = "";
        IAPManager.BattlePassPurchaseSucceeded += pass => told = pass;
        _instead["gameIapVerifyPurchase"] = Ok(
            $$"""{"status":"already_granted","appliedEntitlements":{{entitlements}}}"""
        );
        _store.Tell(new StoreOrder("battlepass_premium", "t"));
        _driver.Run(0.5f);
        // An order whose pass isn't clear is not confirmed either, so it remains open in the
        // store.
        Assert.Equal((opened, opened.Length > 0), (told, _store.Calls.Contains("confirm t")));
    }

    /// <summary>Its receipt says what was bought, so the server gives it all the same.</summary>
    [Fact]
    public void An_order_that_names_no_product_is_not_taken_for_a_pass()
    {
        Open();
        _instead["gameIapVerifyPurchase"] = Granted;
        // Puts the cover on first. The order below names no product, and must still take it off.
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        _store.Tell(new StoreOrder("", "t"));
        _driver.Run(0.5f);
        Assert.Equal(
            (500, true, false),
            (UserCurrencyManager.Instance.StarGem, _store.Calls.Contains("confirm t"), IsCovered)
        );
    }

    /// <summary>
    /// Supplies need a period that they are sold in: none at all and the unknown "w2" are refused.
    /// Gems are refused because they have no periods.
    /// </summary>
    [Fact]
    public void Supplies_are_sold_only_for_their_own_weeks_and_nothing_else_is_sold_for_a_week()
    {
        OpenWithSupplies();
        foreach (
            (string product, string? period) in ((string, string?)[])[("supply", null), ("supply", "w2"), (Gems, "w1")]
        )
        {
            Store.PurchasePickupPackage(product, period);
            _driver.Run(0.1f);
            Assert.Equal((NotForSale, false), (_driver.Message, IsCovered));
        }
        Assert.Empty(Bought);
    }

    /// <summary>The server names the weeks by an intent, which the store keeps with the order.</summary>
    [Fact]
    public void An_order_for_supplies_is_bound_to_their_weeks_and_the_next_order_to_nothing()
    {
        OpenWithSupplies();
        _instead["iapPreparePickupPackagePurchase"] = Ok($$"""{"intentId":"{{Guid.Empty}}"}""");
        Store.PurchasePickupPackage("supply", "w1");
        _driver.Run(0.2f);
        // The purchase waits for an intent that can be used; with this first one the store isn't
        // asked to sell.
        Assert.Empty(Bought);
        string intent = $"{Guid.NewGuid()}";
        _instead["iapPreparePickupPackagePurchase"] = Ok($$"""{"intentId":"{{intent}}"}""");
        Store.PurchasePickupPackage("supply", "w1");
        _driver.Run(0.2f);
        // The intent goes to the store as the profile, next to an account text of 64 characters.
        Assert.Equal((intent, 64), (_store.Bound.Profile, _store.Bound.Account?.Length));
        // Ends the first purchase, so that the gems can be bought.
        _store.Refuse(new("supply"), "no");
        Store.Purchase(Gems);
        _driver.Run(0.2f);
        // An ordinary purchase has to clear the binding, or the gems would carry the intent of the
        // supplies.
        Assert.Equal((null, null), _store.Bound);
        Assert.Equal(["buy supply", "buy " + Gems], Bought);
    }

    /// <summary>The shop may know how many are left only after the order is confirmed.</summary>
    [Theory]
    [InlineData("limited_bundle")]
    [InlineData("daily")]
    [InlineData("pickup")]
    public void A_package_can_be_bought_again_once_the_shop_knows_what_is_left(string category)
    {
        _instead["gameIapGetPackageCatalog"] = Catalog($$"""{"Id":"starter_pack","Category":"{{category}}"}""");
        Open();
        _instead["gameIapVerifyPurchase"] = Granted;
        var order = new StoreOrder("starter_pack", "t");
        _store.Tell(order);
        _driver.Run(0.5f);
        // Slowed down only after the order has been checked, so the delay falls on what the shop
        // asks after the confirmation.
        _driver.Server.DelaySeconds = 1;
        _store.Confirmed(order);
        _driver.Run(0.5f);
        // Half a second after the confirmation, the answer that takes a second can't be there yet.
        // Freeing the product now would let it be bought on an old count.
        Assert.True(Store.HasPendingFetchedOrderForProduct("starter_pack"));
        _driver.StepUntil(() => !Store.HasPendingFetchedOrderForProduct("starter_pack"), 5);
    }

    /// <summary>
    /// The run gives the game time to connect and ask for products before the store says that it
    /// has them. Without Fetched the opening would only end at its time limit.
    /// </summary>
    void Open()
    {
        Task<bool> opening = Store.TryOpenStoreAsync();
        _driver.Run(0.2f);
        _store.Fetched();
        Assert.True(_driver.Ask(_ => opening));
    }

    /// <summary>Opens a store that sells supplies for the weeks "w1", which have begun.</summary>
    void OpenWithSupplies()
    {
        long now = _driver.Game.Clock.GetUtcNow().ToUnixTimeSeconds();
        // The period began 10 seconds ago and lasts 1000 more, so it doesn't end while a test
        // runs.
        _instead["gameIapGetPackageCatalog"] = Catalog(
            $$"""{"Id":"supply","Category":"pickup","Pickups":[{"periodId":"w1","startUtc":{{now - 10}}"""
                + $$""","endUtc":{{now + 1000}}}],"Rewards":[{"Type":"StarGem","Amount":1}]}"""
        );
        // The server's time is taken from the game's clock, so both agree on the current period.
        // One of two has been bought, so one is left to sell.
        _instead["gameIapGetPackagePurchaseAvailability"] = Ok(
            $$"""
            {
                "ServerTimeUtc":"{{_driver.Game.Clock.GetUtcNow():yyyy-MM-dd'T'HH:mm:ss'Z'}}",
                "Products":[{
                    "ProductId":"supply","CanPurchase":true,
                    "Pickups":[{"PeriodId":"w1","LimitCount":2,"PurchasedCount":1,"CanPurchase":true}]
                }]
            }
            """
        );
        Open();
        // Comes after Open, since the purchases of supplies also depend on the counts, which the
        // catalogue doesn't hold.
        _driver.Ask(_ => ShopManager.Instance.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true));
    }

    /// <summary>
    /// Forced, so that a changed catalogue in _instead is read at once.
    /// </summary>
    void Reload() => _driver.Ask(_ => Store.ReloadPackageCatalogAsync(forceRefresh: true));

    static string Catalog(string packages) => Ok($$"""{"Packages":[{{packages}}]}""");

    static string Ok(string data) => """{"ok":true,"data":""" + data + "}";
}
