using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;

/// <summary>
/// A player buys something for money, and at ten points of the purchase the game is killed or another account signs in.
/// Each order must be delivered once, to the account that has paid, and then be closed in the store.
/// </summary>
sealed class StoreKills : IDisposable
{
    const string Product = "shinecrystal_20";
    const int Gems = 20,
        AtFirst = 300;

    /// <summary>The calls of a purchase in their order. For each the request or the answer can be lost.</summary>
    static readonly IReadOnlyList<string> _calls =
    [
        "storePay",
        "iapGetShineCrystalTierFirstPurchaseState",
        "gameIapVerifyPurchase",
        "storeConfirm",
        "storeGetOrders",
    ];

    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server = new(store: StoreMode.Trial);
    readonly Findings _wrong = new();
    GameDriver _driver;
    int _paid;

    StoreKills() => Start();

    /// <summary>Where a purchase can be cut: each call may lose its request or its answer.</summary>
    static int Points => _calls.Count * 2;

    [Trial(
        "--store-kills",
        "kills the game at ten points of a purchase, or changes the account there, and checks that each was "
            + "delivered once, to the account that paid"
    )]
    public static int Run(int kills = 10)
    {
        using var one = new StoreKills();
        var chance = new Random(7);
        for (int kill = 0; kill < kills; kill++)
        {
            one.Buy(kill);
            one.End();
            one._files.Restart(chance);
            one.Start();
            one.Settle($"kill {kill}");
        }
        for (int point = 0; point < Points; point++)
            one.ChangeAccount(point);
        return one._wrong.Tell(
            new
            {
                kills,
                changes = Points,
                paid = one._paid,
            }
        );
    }

    public void Dispose()
    {
        _driver.Dispose();
        _server.Dispose();
    }

    void Start()
    {
        _driver = GameDriver.Start("ground", files: _files, server: new LastingServer(_server));
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.Ask(_ => UserCurrencyManager.Instance.InitializeCurrency());
        _driver.Ask(_ => IAPManager.Instance.TryOpenStoreAsync());
    }

    /// <summary>Pays, and plays on until one call of the purchase is lost.</summary>
    /// <param name="point">Which call it is: two for each, first the request and then the answer.</param>
    void Buy(int point)
    {
        string call = _calls[point / 2 % _calls.Count];
        bool isAnswer = point % 2 == 1;
        IAPManager.Instance.Purchase(Product);
        _driver.StepUntil(() => _driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 10);
        _driver.Run(0.4f);
        _driver.Server.Troubled = [call];
        (_driver.Server.LostRequests, _driver.Server.LostAnswers) = isAnswer ? (0, 1) : (1, 0);
        _driver.Click(_driver.Find<TrialStorePopup>().pay);
        _driver.StepUntil(() => _driver.Server.LostRequests + _driver.Server.LostAnswers == 0, 10);
        // When the very first request is lost, the server never hears of the payment.
        if (point % Points != 0)
            _paid++;
    }

    void Settle(string when)
    {
        for (int tries = 0; tries < 20 && OpenOrders() > 0; tries++)
            _driver.Run(1);
        _driver.Run(0.5f);
        // The first purchase gives twice as much.
        int due = AtFirst + _paid * Gems + (_paid > 0 ? Gems : 0),
            here = UserCurrencyManager.Instance.StarGem,
            there = GemsOnServer();
        bool isHeld = IAPManager.HasPendingFetchedOrder(Product);
        if (OpenOrders() > 0 || here != due || there != due || isHeld)
            _wrong.Add(
                $"{when}: {here} gems on the device and {there} on the server instead of {due}, "
                    + $"{OpenOrders()} orders open, one held by the device: {isHeld}"
            );
    }

    /// <summary>Restarts the game, as each change of the account does.</summary>
    void BeginAnew()
    {
        End();
        Start();
    }

    void End()
    {
        _wrong.TakeErrors(_driver, "the game");
        _driver.Dispose();
    }

    void ChangeAccount(int point)
    {
        string payer = AuthRuntimeContext.Uid;
        Buy(point);
        AuthManager.Instance.SignOut();
        BeginAnew();
        _driver.Run(40);
        int here = UserCurrencyManager.Instance.StarGem,
            there = GemsOnServer();
        if (AuthRuntimeContext.Uid == payer || OpenOrders() > 0 || here != AtFirst || there != AtFirst)
            _wrong.Add(
                $"change {point}: {payer} has paid, and {AuthRuntimeContext.Uid} has {here} gems on the device, "
                    + $"{there} on the server and {OpenOrders()} orders"
            );
        _driver.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(payer, ct));
        BeginAnew();
        Settle($"change {point}");
    }

    int OpenOrders() => _driver.Ask(BackendClients.Store.GetOrdersAsync).orders.Count;

    int GemsOnServer() => _driver.Balance("StarGem");
}
