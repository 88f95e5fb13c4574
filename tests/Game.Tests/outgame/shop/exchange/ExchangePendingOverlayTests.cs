/*
 * Checks what the game counts as spent and as coming while an exchange is on its way to the
 * server. Exchange puts an item in the durable queue while the server holds its answers back; Send
 * or Answer then lays out the answers, lets the server speak and steps the game until the queue is
 * empty. In between, the tests read Seen and compare it with the expected triple or with the save.
 * The field _answered and the server's Until belong together: an exchange waits for the current
 * source, and Answer puts a fresh one in place for the next.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class ExchangePendingOverlayTests : IDisposable
{
    const ItemIDType Fragment = ItemIDType.UniversalFragment,
        Crystal = ItemIDType.CrystalStone;

    /// <summary>
    /// The blank after the empty message keeps its quotes apart from those that end the raw string.
    /// To JSON it's only white space.
    /// </summary>
    const string Closed =
        """{"ok":false,"error":{"code":"FAILED_PRECONDITION","message":"" """
        + ""","details":{"code":"ERR_EXCHANGE_CLOSED"}}}""";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();

    /// <summary>Holds the answers back, since the game may ask before the test has said what they are.</summary>
    TaskCompletionSource _answered = new();

    public ExchangePendingOverlayTests()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        // Set before the sign-in, so that questions from then on have to wait.
        _server.Until = _answered.Task;
        _driver.SignIn("a");
    }

    /// <summary>The cost that is set aside, what will come, and how often it is on its way.</summary>
    static (int Cost, int Reward, int Quantity) Seen =>
        (
            ExchangePendingOverlay.GetPendingCostReservation(Fragment),
            ExchangePendingOverlay.GetPendingRewardGrant(Crystal),
            ExchangePendingOverlay.GetPendingQuantityForExchange("e")
        );

    /// <summary>
    /// A new array on each call, but of the queue's own items: when a test changes createdAtUnixMs
    /// on one of them, Seen follows.
    /// </summary>
    static QueueItem[] Waiting => [.. DurableOutboundQueue.SnapshotForUid("a")];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_cost_is_set_aside_once_until_the_purse_has_it()
    {
        List<(int, int, int)> seen = [];
        ExchangePendingOverlay.OnChanged += () => seen.Add(Seen);
        Assert.True(Exchange("k"));
        // A key that is already waiting, a quantity of zero and a blank key are turned down. None
        // of them may raise OnChanged, or the list below would be longer.
        Assert.False(Exchange("k") || Exchange("other", quantity: 0) || Exchange(" "));
        // The grant takes the quantity from 2 to 0 at once, but cost and reward stay until the new
        // balances have been read.
        Answer("""{"ok":true,"universalFragment":5}""");
        // The server has granted the exchange, but the first question for the purse is lost.
        Assert.Equal([(20, 2, 2), (20, 2, 0)], seen);
        _driver.StepUntil(() => Seen == default, maxSeconds: 20);
        // The fragments are read first, which releases the cost of 20. The crystals come with the
        // next answer and release the reward of 2, so each part goes only when its own balance has
        // arrived.
        Assert.Equal([(20, 2, 2), (20, 2, 0), (0, 2, 0), (0, 0, 0)], seen);
        Assert.Equal(5, _driver.Find<SaveLoadDataManager>().Server.universalFragment);
    }

    /// <summary>
    /// The server has granted the exchange and counts it in all other answers, but its own answer is late.
    /// </summary>
    [Fact]
    public void What_an_exchange_costs_and_brings_counts_once_also_before_its_answer()
    {
        ServerAuthorityData save = _driver.Find<SaveLoadDataManager>().Server;
        save.universalFragment = 25;
        UserCurrencyManager purse = _driver.Find<UserCurrencyManager>();
        Assert.True(Exchange("k"));
        // The exchange has to be asked while Until is still the open task. It goes on waiting for
        // that task when Until is replaced below.
        _driver.StepUntil(() => _server.Asked == "gameShopExecuteExchange", maxSeconds: 5);
        _server.Until = Task.CompletedTask;
        // The same text answers both reads: the fragments that are left, 25 - 20 = 5, and the 2
        // crystals.
        _server.Usual =
            """{"ok":true,"data":{"ok":true,"universalFragment":5"""
            + ""","entries":[{"currency":"CrystalStone","amount":2}]}}""";
        // The second read brings the same numbers again, and the cost must not be taken off twice.
        for (int reads = 0; reads < 2; reads++)
        {
            _driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
            _driver.Ask(_ => KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true));
            Look();
        }
        _answered.SetResult();
        for (int looks = 0; looks < 100; looks++)
            Look();
        Assert.Equal(default, Seen);

        // Save and overlay together must give the same sums at each step: 25 - 20 and 0 + 2 before
        // the reads, 5 - 0 and 2 + 0 after them.
        void Look()
        {
            _driver.Run(0.1f);
            Assert.Equal((5, 2), (save.universalFragment - Seen.Cost, save.crystalStones + Seen.Reward));
        }
    }

    [Fact]
    public void A_screen_that_fails_when_it_hears_of_the_purse_keeps_nothing_set_aside()
    {
        Assert.True(Exchange("k"));
        int left = 1;
        _driver.Find<ItemManager>().OnItemCountChanged += (_, _) =>
        {
            // The count goes down only when the wallet was asked last, so the handler throws once
            // and lets later changes pass.
            if (_server.Asked.Contains("walletGetBalances") && left-- > 0)
                throw new InvalidOperationException("a broken screen");
        };
        Send("""{"ok":true,"data":{"ok":true}}""");
        // Has to come after Send, which sets Usual to nothing. From here on, a repeated question
        // for the purse gets an answer.
        _server.Usual = """{"ok":true,"data":{"ok":true,"entries":[{"currency":"CrystalStone","amount":2}]}}""";
        _driver.StepUntil(() => Seen == default, maxSeconds: 5);
        Assert.True(left < 1);
        Assert.NotEqual(0, _driver.Log.Errors.RemoveAll(static error => error.Contains("a broken screen")));
    }

    [Fact]
    public void A_refused_exchange_gives_its_cost_back_and_a_repeated_one_was_done()
    {
        _driver.Open<PopupCanvasManager>();
        Assert.True(Exchange("k"));
        // This refusal is an ordinary answer with a false "ok" inside its data; the next one has
        // status 400 and a code in its details. Both must give the whole cost back.
        Send("""{"ok":true,"data":{"ok":false,"error":"ERR_INSUFFICIENT_CURRENCY"}}""");
        Assert.Equal((default, "만능 조각이 모자랍니다!"), (Seen, _driver.Message));
        Assert.True(Exchange("l"));
        Send(Closed, status: 400);
        Assert.Equal((default, "거래하지 못했습니다. 지불된 것은 없습니다."), (Seen, _driver.Message));
        _driver.Log.Errors.Clear();
        Assert.True(Exchange("m"));
        // With "idempotent" set, the exchange counts as granted in spite of the error: the
        // quantity falls to 0, while cost and reward wait for a purse that Send leaves unanswered.
        Send("""{"ok":true,"data":{"ok":false,"error":"ERR_PURCHASE_LIMIT","idempotent":true}}""");
        Assert.Equal((20, 2, 0), Seen);
    }

    /// <summary>The title has no messages.</summary>
    [Fact]
    public void An_exchange_that_is_refused_without_a_scene_is_taken_back_all_the_same()
    {
        _driver.Game.Scenes.Define("bare", static () => SceneObject.Detached("Bare"));
        _driver.Game.Scenes.Load("bare");
        _driver.Run(1);
        List<(int, int, int)> seen = [];
        ExchangePendingOverlay.OnChanged += () => seen.Add(Seen);
        Assert.True(Exchange("k"));
        Send(Closed, status: 400);
        // One change for the order and one for its refusal, where default stands for (0, 0, 0).
        Assert.Equal([(20, 2, 2), default], seen);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void What_is_left_from_earlier_costs_but_promises_nothing()
    {
        Assert.True(Exchange("k"));
        const long TenMinutes = 600_000;
        long now = _driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        // An item counts for ten minutes inclusive: at an age of 600,000 ms it still does, at
        // 600,001 it doesn't. A creation time of 0 isn't taken for a great age.
        foreach (
            (long created, (int, int, int) seen) in new[]
            {
                (now - TenMinutes, (20, 2, 2)),
                (now - TenMinutes - 1, default),
                (0, (20, 2, 2)),
            }
        )
        {
            Waiting[0].createdAtUnixMs = created;
            Assert.Equal(seen, Seen);
        }
        // The item stays in the queue and keeps its cost, but reward and quantity are no longer
        // promised.
        ExchangePendingOverlay.ClearAccountScopedCache();
        Assert.Equal((20, 0, 0), Seen);
        // With nothing promised, the answer alone settles the item, and its cost doesn't wait for
        // the purse.
        Send("""{"ok":true,"data":{"ok":true}}""");
        Assert.Equal(default, Seen);
    }

    /// <summary>
    /// If the exchange names a currency account, that alone decides, so "shells" matches on page
    /// "q" too. Without one the page decides, and an exchange with no page counts on page "q" as
    /// well.
    /// </summary>
    [Theory]
    [InlineData("p", "", "p", "", true)]
    [InlineData("p", "", "q", "", false)]
    [InlineData("", "", "q", "", true)]
    [InlineData("p", "shells", "p", "", false)]
    [InlineData("p", "shells", "q", "shells", true)]
    [InlineData("p", "", "p", "shells", false)]
    public void A_page_sets_aside_what_is_paid_with_its_own_currency(
        string page,
        string currency,
        string asked,
        string askedCurrency,
        bool isIts
    )
    {
        Assert.True(Exchange("k", page: page, currency: currency));
        Assert.Equal(
            isIts ? 20 : 0,
            ExchangePendingOverlay.GetPendingCostReservationForPage(asked, askedCurrency, ["e"], 0)
        );
        // The cost is paid in fragments, so a question about crystals finds nothing, even on the
        // right page.
        Assert.Equal(
            0,
            ExchangePendingOverlay.GetPendingCostReservationForPage(asked, askedCurrency, ["e"], (int)Crystal)
        );
    }

    /// <summary>Answers the exchange with this text, and all other questions with nothing.</summary>
    void Send(string answer, int status = 200)
    {
        // Answer, status and usual text must be in place before Answer() lets the server speak.
        _server.AnswerRaw(answer);
        _server.Status = status;
        _server.Usual = "";
        Answer();
    }

    void Answer()
    {
        _server.Until = Task.CompletedTask;
        // Until covers the questions still to come, this the ones that already wait.
        _answered.SetResult();
        DurableOutboundQueue.TryFlushAsync("a").Watch("sending");
        _driver.StepUntil(() => Waiting.Length == 0, maxSeconds: 3);
        // A completed source can't be completed again, so the next exchange needs a new one.
        _answered = new();
    }

    bool Exchange(string key, int quantity = 2, string page = "p", string currency = "")
    {
        // After an earlier Answer, Until is completed. Without this line the new exchange could be
        // answered before the test has looked at it.
        _server.Until = _answered.Task;
        return _driver.Ask(_ =>
            ExchangePendingOverlay.EnqueueExchange(
                "a",
                key,
                new()
                {
                    exchangeId = "e",
                    pageId = page,
                    currencyAccountId = currency,
                    quantity = quantity,
                    costItemIdType = (int)Fragment,
                    totalCost = 20,
                    rewardItemIdType = (int)Crystal,
                    totalReward = 2,
                }
            )
        );
    }

    /// <summary>Grants the exchange, loses the first question for the purse, and answers the next ones.</summary>
    void Answer(string persistent)
    {
        // The order is that of the questions: the exchange, the read that is lost, the persistent
        // data, then the wallet.
        _server.Answer("""{"ok":true,"exchangeId":"e"}""");
        _server.AnswerRaw("");
        _server.Answer(persistent);
        _server.Answer("""{"ok":true,"entries":[{"currency":"CrystalStone","amount":2}]}""");
        Answer();
    }
}
