using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ServerAnswerTests : IDisposable
{
    const string Pays = "gameWalletMutateCurrency";
    const int AtFirst = 300,
        Price = 20;

    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");

    public ServerAnswerTests() => _driver.SignIn();

    long Gems => _driver.Balance("StarGem");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whatever_happens_there_is_an_answer_and_it_is_one_of_three()
    {
        ServerAnswer<WalletMutateCurrencyResponse> granted = Pay(Price);
        Assert.Equal((true, null, false), (granted.Granted is { ok: true }, granted.Refused, granted.IsUnanswered));

        // A refusal may still say how things stand.
        ServerAnswer<WalletMutateCurrencyResponse> tooDear = Pay(AtFirst);
        Assert.Equal(
            (true, true, false, true),
            (
                tooDear.Granted is null,
                tooDear.Refused is not null,
                tooDear.IsUnanswered,
                tooDear.Said?.entries is not null
            )
        );

        _driver.Server.IsRefusing = true;
        ServerAnswer<WalletMutateCurrencyResponse> refused = Pay(1);
        Assert.Equal((true, true, false), (refused.Granted is null, refused.Refused is not null, refused.IsUnanswered));
        _driver.Server.IsRefusing = false;

        _driver.Server.IsCut = true;
        ServerAnswer<WalletMutateCurrencyResponse> lost = Pay(2);
        Assert.Equal(
            (null, null, true, true, Refusals.Unanswered),
            (lost.Granted, lost.Refused, lost.IsUnanswered, lost.IsOffline, lost.Sentence)
        );
    }

    /// <summary>Whichever way it was asked. What waits in the queue is told again when its account plays.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Neither_another_account_nor_another_game_hears_the_answer_to_a_question(bool beginsAnew)
    {
        GameDriver driver = GameDriver.Start("dim");
        driver.SignIn("a");
        driver.Find<DailyQuestManager>().IsOn = false;
        var server = new InstantServer();
        FirebaseHttpClient.SetInstanceForTests(server);
        TaskCompletionSource answered = new();
        server.Until = answered.Task;
        List<string> heard = [];
        IWalletBackendClient wallet = BackendClients.Wallet;
        Listen(heard, "a call", wallet.GetKeysAsync(CancellationToken.None));
        Listen(heard, "a question", BackendClient.Ask(wallet.GetBalancesAsync(CancellationToken.None)));
        Listen(heard, "a payment", BackendClient.Pay(new WalletMutateCurrencyRequest(), wallet.MutateCurrencyAsync));
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutateCurrency,
            "k",
            new DurableOutboundQueue.WalletMutateCurrencyPayload { currency = "StarSeed", delta = 5 }
        );
        driver.StepUntil(() => server.Asked.Split("gameWalletMutateCurrency").Length > 2, 5);
        if (beginsAnew)
        {
            driver.Dispose();
            driver = GameDriver.Start("dim");
        }
        else
            AccountScopedCacheCoordinator.ClearAll();
        server.Usual = """{"ok":true,"data":{"ok":true,"entries":[{"currency":"StarSeed","amount":270}]}}""";
        answered.SetResult();
        driver.Run(1);
        Assert.Empty(heard);
        Assert.Equal(0, driver.Find<SaveLoadDataManager>().Server.starSeed);
        if (!beginsAnew)
        {
            Assert.Single(DurableOutboundQueue.SnapshotForUid("a"));
            // He asks for himself.
            Listen(heard, "his own", BackendClient.Ask(wallet.GetKeysAsync(CancellationToken.None)));
            driver.Run(0.1f);
            Assert.Equal(["his own"], heard);
        }
        Assert.Empty(driver.Log.Errors);
        driver.Dispose();
    }

    [Fact]
    public void A_refusal_says_nothing_of_an_earlier_payment_that_nobody_has_answered()
    {
        _driver.Server.Troubled = [Pays];
        _driver.Server.LostAnswers = 1;
        Assert.True(Pay(Price).IsUnanswered);
        _driver.Server.IsRefusing = true;
        Assert.NotNull(Pay(Price).Refused);
        _driver.Server.IsRefusing = false;
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - Price, Gems);
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - 2 * Price, Gems);
    }

    static void Listen(List<string> heard, string what, Task answer)
    {
        Hear().Watch(what);

        async Task Hear()
        {
            try
            {
                await answer;
            }
            catch (BackendCallException)
            {
                // Somebody would be told that it has failed.
            }
            heard.Add(what);
        }
    }

    ServerAnswer<WalletMutateCurrencyResponse> Pay(int price) =>
        _driver.Ask(_ =>
            BackendClient.Pay(
                new WalletMutateCurrencyRequest
                {
                    currency = "StarGem",
                    delta = -price,
                    reason = "Revive",
                },
                BackendClients.Wallet.MutateCurrencyAsync
            )
        );
}
