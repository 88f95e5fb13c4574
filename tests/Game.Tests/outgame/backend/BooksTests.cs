/*
 * Signs in and sends wallet, run, inventory and hero requests through BackendClients to the server
 * behind the driver. The tests compare both what the answers say and, through Asked, how many
 * calls reached the server, since some clients keep answers or share one that is under way. A run
 * is paid for before it is cleared or things are granted, and a later step reads the state that
 * the earlier ones left.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What the game asks of its purse, its runs and its things, on the real server.</summary>
public sealed class BooksTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    public BooksTests() => _driver.SignIn();

    static IWalletBackendClient Wallet => BackendClients.Wallet;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Who_asks_for_the_purse_at_the_same_time_shares_one_answer_until_something_changes()
    {
        WalletKeyResponse[] both = [];
        // Both calls start before the first is answered, so the second joins it and one request
        // serves both.
        int asked = Asked("walletGetKeys", () =>
            both = _driver.Ask(ct => Task.WhenAll(Wallet.GetKeysAsync(ct), Wallet.GetKeysAsync(ct)))
        );
        Assert.Equal(1, asked);
        Assert.Equal(3, both[1].goldenKey);
        var spend = new WalletKeyMutationRequest
        {
            keyType = "goldenKey",
            amount = 1,
            source = "spend",
            idempotencyKey = "k",
        };
        Assert.Equal(2, _driver.Ask(ct => Wallet.SpendKeyAsync(spend, ct)).goldenKey);
        // Spending made the kept answer out of date, so exactly one new request is due.
        Assert.Equal(1, Asked("walletGetKeys", () => _driver.Ask(Wallet.GetKeysAsync)));
        // Nine keys are more than the two that are left. The refusal still carries the balances,
        // so the caller can show them without asking again.
        WalletKeyResponse refused = _driver.Ask(ct =>
            Wallet.SpendKeyAsync(new() { keyType = "goldenKey", amount = 9 }, ct)
        );
        Assert.False(refused.ok);
        Assert.Equal(2, refused.goldenKey);
        Assert.Equal(3, refused.dimensionKey);
    }

    [Fact]
    public void A_run_is_paid_for_and_its_clear_is_rewarded_once()
    {
        WalletSatietyResponse paid = _driver.Ask(ct =>
            Wallet.SpendSatietyAsync(
                new()
                {
                    amount = RunEntry.Price,
                    clientRunId = "a",
                    clientRunSeed = 4,
                    clientKarmaRngSeed = 5,
                    idempotencyKey = "spend",
                },
                ct
            )
        );
        // The server takes over the run's id and both seeds from the request, and the price comes
        // off a satiety of 50.
        Assert.Equal(("a", 4, 5, 50 - RunEntry.Price), (paid.runId, paid.runSeed, paid.karmaRngSeed, paid.satiety));
        _driver.Run(31);
        // All ten floors of the first stage.
        Assert.Equal(
            StarSeedReward.Amount(order: 1, floors: 10, multiplier: 1, scale: 1),
            _driver.Ask(ct => BackendClients.Save.ConfirmRunClearV2Async("a", 0, true, -3, ct)).grantedStarSeed
        );
        // Stages are counted from 0, so 0 means here that the first stage is cleared.
        Assert.Equal(0, _driver.Ask(BackendClients.Save.GetSnapshotAsync).serverFields.highestNormalStageCleared);
        // The clear has ended run "a", so a death that is reported later must not change it.
        Assert.Equal(
            "ERR_RUN_ALREADY_ENDED",
            _driver.Ask(ct => BackendClients.Save.RecordDeathAsync("a", null, true, -1, -5, 0, ct)).error
        );
        // A refusal leaves these out, which must look neither like progress nor like its loss.
        Assert.Equal(int.MinValue, new RunConfirmClearResponse().highestNormalStageCleared);
        // Stage 0 is a real stage, so a field that is left out needs a value below it.
        Assert.Equal(-1, new RunConfirmClearResponse().firstClearRewardStageIndex);
        Assert.Equal("not_eligible", _driver.Ask(BackendClients.Save.ClaimClassicCheckpointCompensationAsync).status);
    }

    [Fact]
    public void Found_things_can_be_used_up()
    {
        _driver.Ask(ct => Wallet.SpendSatietyAsync(new() { amount = RunEntry.Price }, ct));
        InventoryResponse found = _driver.Ask(ct =>
            BackendClients.Inventory.GrantItemsAsync(
                new()
                {
                    grants = [new() { itemId = "stone_shard", count = 3 }],
                    reason = "found",
                    idempotencyKey = "g",
                },
                ct
            )
        );
        // Three are granted and two used, so one must be left in the answer after this.
        Assert.Equal(("stone_shard", 3), (Assert.Single(found.entries).itemId, found.entries[0].count));
        InventoryResponse left = _driver.Ask(ct =>
            BackendClients.Inventory.ConsumeItemsAsync(
                new() { consumes = [new() { itemId = "stone_shard", count = 2 }] },
                ct
            )
        );
        Assert.Equal(1, Assert.Single(left.entries).count);
        // The shards are kept in the inventory and must not turn up among the equipment.
        Assert.Empty(_driver.Ask(BackendClients.Equipment.GetStateAsync).items);
    }

    [Fact]
    public void Heroes_are_asked_for_once_by_each_account()
    {
        const string Function = "gameCharactersGetAuthority";
        // The server gives the same heroes with whom a new save begins.
        Assert.Equal(
            _driver
                .Find<SaveLoadDataManager>()
                .Server.characterProgress.Where(static hero => hero.isUnlocked)
                .Select(static hero => (int)hero.type),
            Heroes().characterProgress.Where(static hero => hero.isUnlocked).Select(static hero => hero.type)
        );
        // The comparison above has already fetched the heroes, so this call is answered from
        // memory.
        Assert.Equal(0, Asked(Function, () => Heroes()));
        // Forgets what was kept for the account, after which the next call has to reach the server
        // once.
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(1, Asked(Function, () => Heroes()));

        CharactersAuthorityResponse Heroes() =>
            _driver.Ask(static ct => BackendClients.Character.GetAuthorityAsync(false, ct));
    }

    /// <summary>
    /// Counts the calls of one function while the action runs. Taking the difference leaves out
    /// what signing in or earlier steps have asked.
    /// </summary>
    int Asked(string function, Action action)
    {
        int before = Count();
        action();
        return Count() - before;

        int Count() => _driver.Server.Calls.Count(call => call.Function == function);
    }
}
