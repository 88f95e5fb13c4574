using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

/// <summary>A server in memory with a new player and a clock of its own.</summary>
sealed class OneAccount : IAsyncDisposable
{
    public static readonly DateTimeOffset Begin = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The gems that everybody begins with.</summary>
    public const int FirstGems = 300;

    static readonly Lazy<Content> _content = new(SteadyContent.Read);

    DateTimeOffset _signedIn;
    int _runs;

    OneAccount(GameServer server, TestPlayer player, FakeTimeProvider clock)
    {
        Server = server;
        Player = player;
        Clock = clock;
        _signedIn = clock.GetUtcNow();
    }

    public static Content Content => _content.Value;
    public static int RunPrice => Content.Get<Economy>(Economy.ResourceName).stamina.runCost;

    public TestPlayer Player { get; private set; }
    public FakeTimeProvider Clock { get; }
    public GameServer Server { get; }

    public static async Task<OneAccount> Start(
        string? file = null,
        Content? content = null,
        StoreMode store = StoreMode.Closed,
        FakeTimeProvider? clock = null
    )
    {
        clock ??= new(Begin);
        GameServer server = await HostedServers.InMemory(
            new()
            {
                File = file,
                Clock = clock,
                Content = content ?? Content,
                Store = store,
            }
        );
        return new(server, await TestPlayer.SignIn(server), clock);
    }

    /// <summary>The first letter has brought him these.</summary>
    public static async Task<OneAccount> StartWith(params List<Gift> gifts)
    {
        OneAccount account = await Start(content: SteadyContent.Read(gifts));
        MailClaimResponse got = await account.ClaimLetter((await account.Letters())[0].mailId);
        return got.ok ? account : throw new InvalidOperationException(got.error);
    }

    /// <summary>Everything is open to a developer, however far he has played.</summary>
    public static async Task<OneAccount> StartAsDeveloper()
    {
        OneAccount account = await Start();
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        return account;
    }

    /// <summary>What the server says to a wish that it must refuse.</summary>
    public static async Task<string> Refusal(Func<Task> asking) =>
        (await Assert.ThrowsAsync<InvalidOperationException>(asking)).Message;

    public async Task<T> Ask<T>(string function, object? asked = null)
        where T : class
    {
        // A proof lasts an hour.
        if (Clock.GetUtcNow() >= _signedIn + TimeSpan.FromHours(1))
        {
            Player = await TestPlayer.SignIn(Server);
            _signedIn = Clock.GetUtcNow();
        }
        return await Player.Ask<T>(function, asked);
    }

    /// <summary>
    /// Half a minute is enough for the ten floors of a run: the server believes in nobody who is faster.
    /// </summary>
    public void WaitMinutes(double minutes) => Clock.AdjustTime(Clock.GetUtcNow() + TimeSpan.FromMinutes(minutes));

    public void WaitDays(double days) => Clock.AdjustTime(Clock.GetUtcNow() + TimeSpan.FromDays(days));

    /// <summary>Pays for a run on a stage of the first chapter.</summary>
    public Task<WalletSatietyResponse> Enter(int stage, string? id = null, int? amount = null)
    {
        id ??= $"run {++_runs}";
        return Ask<WalletSatietyResponse>(
            "gameWalletSpendSatiety",
            new WalletSpendSatietyRequest
            {
                amount = amount ?? RunPrice,
                normalStageIndex = stage,
                clientRunId = id,
                clientRunSeed = 7,
                clientKarmaRngSeed = 8,
                idempotencyKey = "spend " + id,
            }
        );
    }

    public Task<RunConfirmClearResponse> Clear(string run, int stage) =>
        Ask<RunConfirmClearResponse>(
            "gameRunConfirmClear",
            new RunConfirmClearRequest
            {
                runId = run,
                clearedStageIndex = stage,
                claimReward = true,
            }
        );

    /// <summary>The device could not build the first room, and gives the run back.</summary>
    public Task<RunAbortRoomInstantiateFailureResponse> GiveBack(string run) =>
        Ask<RunAbortRoomInstantiateFailureResponse>(
            "runAbortRoomInstantiateFailure",
            new RunAbortRoomInstantiateFailureRequest { runId = run, idempotencyKey = "abort" }
        );

    public Task<RunRecordDeathV3Response> Fall(string run, int floors) =>
        Ask<RunRecordDeathV3Response>(
            "gameRunRecordDeath",
            new RunRecordDeathV3Request
            {
                runId = run,
                idempotencyKey = "recordDeath:" + run,
                claimReward = true,
                clearedFloors = floors,
            }
        );

    /// <summary>Rests until there is stamina for a run, and wins that stage of the first chapter.</summary>
    public async Task Win(int stage)
    {
        WaitMinutes(60);
        string run = (await Enter(stage)).runId;
        WaitMinutes(10);
        RunConfirmClearResponse won = await Clear(run, stage);
        if (!won.ok)
            throw new InvalidOperationException($"Stage {stage} was not won: {won.error}");
    }

    /// <summary>Wins that many stages of the first chapter, one after the other.</summary>
    /// <param name="from">How many he has won before.</param>
    public async Task WinFirst(int stages, int from = 0)
    {
        for (int stage = from; stage < stages; stage++)
            await Win(stage);
    }

    /// <summary>Says how far he has come. The server believes only developers.</summary>
    public Task<MergeHighestNormalStageClearedResponse> SetHighestCleared(int stage) =>
        Ask<MergeHighestNormalStageClearedResponse>(
            "saveMergeHighestNormalStageCleared",
            new MergeHighestNormalStageClearedRequest { highestNormalStageCleared = stage, devCheatSetAuthority = true }
        );

    public async Task<int> Balance(string currency) =>
        (int)
            (await Ask<WalletBalancesResponse>("walletGetBalances"))
                .entries.Single(entry => entry.currency == currency)
                .amount;

    public Task<WalletMutateCurrencyResponse> Earn(string currency, int amount, string reason = "found") =>
        Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = currency,
                delta = amount,
                reason = reason,
            }
        );

    /// <summary>Finds all that there is by now: the server believes exactly that amount, and not one more.</summary>
    public async Task FindAll(string currency, int amount)
    {
        Assert.False((await Earn(currency, amount + 1)).ok);
        Assert.True((await Earn(currency, amount)).ok);
        Assert.False((await Earn(currency, 1)).ok);
    }

    /// <summary>Food, fragments and coins, which lie in no purse.</summary>
    public Task<WalletPersistentStateResponse> Collect(string what, int amount, string reason = "found") =>
        Ask<WalletPersistentStateResponse>(
            "gameWalletMutatePersistentCurrency",
            new WalletMutatePersistentCurrencyRequest
            {
                field = what,
                delta = amount,
                reason = reason,
            }
        );

    /// <summary>Finds things that lie in the bag.</summary>
    public Task<InventoryResponse> Find(string item, int count, string reason = "found") =>
        Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = item, count = count }],
                reason = reason,
                idempotencyKey = $"{Guid.NewGuid()}",
            }
        );

    /// <summary>Waits until that event takes place, unless it does already.</summary>
    public async Task<GenericEventStatus> WaitForEvent(string resource)
    {
        const int LongestRestDays = 28;
        for (int days = 0; days < LongestRestDays; days++, WaitDays(1))
        {
            GenericEventResponse now = await Ask<GenericEventResponse>("gameGenericEventGetActiveEvents");
            if (now.events.Find(one => one.resourceId == resource) is { } found)
                return found;
        }
        throw new InvalidOperationException($"There is no {resource}.");
    }

    /// <summary>Pays in the store, which then still has to hand it over.</summary>
    public Task<StorePayResponse> Pay(string product) =>
        Ask<StorePayResponse>("storePay", new StorePayRequest { productId = product });

    /// <summary>Gives keys. The server lets only developers do so.</summary>
    public Task<WalletKeyResponse> AddKeys(string key, int amount) =>
        Ask<WalletKeyResponse>(
            "gameWalletAddKey",
            new WalletKeyMutationRequest
            {
                keyType = key,
                amount = amount,
                source = "cheat",
                idempotencyKey = $"{Guid.NewGuid()}",
            }
        );

    /// <summary>Spends keys, as an entry into a special mode does.</summary>
    public Task<WalletKeyResponse> SpendKeys(string key, int amount) =>
        Ask<WalletKeyResponse>(
            "walletSpendKey",
            new WalletKeyMutationRequest
            {
                keyType = key,
                amount = amount,
                source = "event_mode_entry",
            }
        );

    public Task<WalletSatietyResponse> Satiety() => Ask<WalletSatietyResponse>("walletGetSatiety");

    public Task<ShopExecuteExchangeResponseFb> Exchange(
        string offer,
        int quantity = 1,
        string key = "",
        int secondsAgo = 0
    ) =>
        Ask<ShopExecuteExchangeResponseFb>(
            "gameShopExecuteExchange",
            new ShopExecuteExchangeRequestFb
            {
                exchangeId = offer,
                quantity = quantity,
                idempotencyKey = key,
                secondsAgo = secondsAgo,
            }
        );

    public Task<MailClaimResponse> ClaimLetter(string id, string key = "") =>
        Ask<MailClaimResponse>("gameMailClaimMail", new MailClaimRequest { mailId = id, idempotencyKey = key });

    public async Task<List<MailboxBackendEntry>> Letters() => (await Ask<MailListResponse>("mailListMailbox")).entries;

    public Task<InventoryResponse> Bag() => Ask<InventoryResponse>("inventoryGetInventory");

    public ValueTask DisposeAsync() => Server.DisposeAsync();
}
