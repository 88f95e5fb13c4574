/*
 * Checks that a call to the wallet ends granted, refused or unanswered, and that a late answer
 * reaches neither another account nor another game. The tests of payments use Pay on the signed-in
 * game of the class and wait for each answer. The other two let AskInEveryWay send calls to a
 * server that holds its answers back, change the account or the game, and let AnswerInVain release
 * the answers. Listen writes into _heard whatever still gets through.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ServerAnswerTests : IDisposable
{
    const string Pays = "gameWalletMutateCurrency";
    const int AtFirst = 300,
        Price = 20;

    /// <summary>
    /// xUnit builds the class anew for each test, so the gems, the held answers and the list of
    /// what was heard start afresh each time.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly InstantServer _slow = new();
    readonly TaskCompletionSource _answered = new();
    readonly List<string> _heard = [];

    public ServerAnswerTests() => _driver.SignIn();

    long Gems => _driver.Balance("StarGem");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whatever_happens_there_is_an_answer_and_it_is_one_of_three()
    {
        ServerAnswer<WalletMutateCurrencyResponse> granted = Pay(Price);
        Assert.True(granted.Granted is { ok: true });
        Assert.Null(granted.Refused);
        Assert.False(granted.IsUnanswered);

        // A refusal may still say how things stand.
        ServerAnswer<WalletMutateCurrencyResponse> tooDear = Pay(AtFirst);
        // After the first payment 300 - 20 = 280 gems are left, so a price of 300 is refused.
        Assert.Null(tooDear.Granted);
        Assert.NotNull(tooDear.Refused);
        Assert.False(tooDear.IsUnanswered);
        Assert.NotNull(tooDear.Said?.entries);

        _driver.Server.IsRefusing = true;
        // One gem could easily be paid, so this refusal can't come from the balance.
        ServerAnswer<WalletMutateCurrencyResponse> refused = Pay(1);
        Assert.Null(refused.Granted);
        Assert.NotNull(refused.Refused);
        Assert.False(refused.IsUnanswered);
        _driver.Server.IsRefusing = false;

        _driver.Server.IsCut = true;
        ServerAnswer<WalletMutateCurrencyResponse> lost = Pay(2);
        Assert.Null(lost.Granted);
        Assert.Null(lost.Refused);
        Assert.True(lost.IsUnanswered);
        Assert.True(lost.IsOffline);
    }

    /// <summary>What waits in the queue is told again when its account plays.</summary>
    [Fact]
    public void Another_account_never_hears_the_answer_to_a_question()
    {
        using GameDriver driver = AskInEveryWay();
        // Has to come while the answers are still held back, or they would belong to the account
        // that asked.
        AccountScopedCacheCoordinator.ClearAll();
        AnswerInVain(driver);
        // The message that was left still waits under its account: the late answer has not settled
        // it.
        Assert.Single(DurableOutboundQueue.SnapshotForUid("a"));
        // Shows that the silence before was no accident: a question asked after the change is
        // heard.
        Listen("a question of its own", BackendClient.Ask(BackendClients.Wallet.GetKeysAsync(CancellationToken.None)));
        driver.Run(0.1f);
        Assert.Equal(["a question of its own"], _heard);
    }

    [Fact]
    public void Another_game_never_hears_the_answer_to_a_question()
    {
        // The game that asked is gone before any answer is released, so the answers arrive while
        // the next one runs.
        AskInEveryWay().Dispose();
        using GameDriver next = GameDriver.Start("dim");
        AnswerInVain(next);
    }

    [Fact]
    public void A_refusal_says_nothing_of_an_earlier_payment_that_nobody_has_answered()
    {
        _driver.Server.Troubled = [Pays];
        // The payment is booked but its answer is lost, as the balance further down shows.
        _driver.Server.LostAnswers = 1;
        Assert.True(Pay(Price).IsUnanswered);
        _driver.Server.IsRefusing = true;
        Assert.NotNull(Pay(Price).Refused);
        _driver.Server.IsRefusing = false;
        // Granted, yet only 20 gems are gone in all: 300 - 20 = 280. This payment counts as the
        // unanswered one told again, and the refusal in between has not made the game forget it.
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - Price, Gems);
        // The earlier payment is settled now, so the same price is a new one and leaves 300 - 40 =
        // 260.
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - 2 * Price, Gems);
    }

    /// <summary>Asks a server that answers nobody yet, in a game of its own.</summary>
    GameDriver AskInEveryWay()
    {
        GameDriver driver = GameDriver.Start("dim");
        driver.SignIn("a");
        driver.Find<DailyQuestManager>().IsOn = false;
        // Comes after signing in, since from here on no answer arrives until _answered is
        // completed.
        FirebaseHttpClient.SetInstanceForTests(_slow);
        _slow.Until = _answered.Task;
        IWalletBackendClient wallet = BackendClients.Wallet;
        Listen("a call", wallet.GetKeysAsync(CancellationToken.None));
        Listen("a question", BackendClient.Ask(wallet.GetBalancesAsync(CancellationToken.None)));
        Listen("a payment", BackendClient.Pay(new WalletMutateCurrencyRequest(), wallet.MutateCurrencyAsync));
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutateCurrency,
            "k",
            new DurableOutboundQueue.WalletMutateCurrencyPayload { currency = "StarSeed", delta = 5 }
        );
        // The payment and the message from the queue call the same function, so both are under way
        // only once it has been asked twice.
        driver.StepUntil(() => _slow.Requests.Count(static sent => sent.Function == Pays) > 1, 5);
        return driver;
    }

    void AnswerInVain(GameDriver driver)
    {
        // Whoever took this answer would have 270 StarSeed, so the zero below shows that it
        // reached no save.
        _slow.Usual = """{"ok":true,"data":{"ok":true,"entries":[{"currency":"StarSeed","amount":270}]}}""";
        // Can be completed only once, so a test may call this method a single time.
        _answered.SetResult();
        driver.Run(1);
        Assert.Empty(_heard);
        Assert.Equal(0, driver.Find<SaveLoadDataManager>().Server.starSeed);
    }

    /// <summary>
    /// Success and a BackendCallException both count as heard. A cancelled call, or one that never
    /// ends, leaves no entry.
    /// </summary>
    void Listen(string what, Task answer)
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
            _heard.Add(what);
        }
    }

    /// <summary>
    /// Waits for the answer, so payments follow one another. Two with the same price are alike in
    /// currency, amount and reason, which the test of a lost answer needs.
    /// </summary>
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
