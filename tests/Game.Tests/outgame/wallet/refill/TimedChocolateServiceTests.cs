/*
 * Plays chocolate that expires against a scripted server and checks what TimedChocolateService
 * keeps, sends and announces. The constructor loads the local save, puts the InstantServer in
 * place of the HTTP client and signs in "a", and from then on _told counts each Changed. Tests
 * hand batches over directly with Tell, or queue answers and eat with Use, which runs the game
 * until the task ends. The server's request list then shows what was really sent.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class TimedChocolateServiceTests : IDisposable
{
    /// <summary>
    /// Ends in the id the constructor signs in with, so a text stored under it is taken for this
    /// player's own waiting request.
    /// </summary>
    const string WaitingKey = "TimedChocolate.Pending.a";

    readonly GameDriver _driver = GameDriver.Start("dim", language: "en");
    readonly InstantServer _server = new();
    int _told;

    public TimedChocolateServiceTests()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        _driver.SignIn("a");
        TimedChocolateService.Changed += () => _told++;
    }

    static string Batches =>
        string.Join(' ', TimedChocolateService.ActiveBatches.Select(batch => $"{batch.batchId}×{batch.count}"));

    int Bites => _server.Requests.Count(static request => request.Function == "walletUseChocolate");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Chocolate_lies_in_the_order_in_which_it_expires_and_goes_when_its_time_is_up()
    {
        // Two batches drop out: "none" has a count of 0, and "late" expires at 1000, which is
        // already now. The rest go by expiry, and at the equal 9000 "B" comes before "b", so
        // capitals count as different ids. 3 + 1 + 2 makes 6.
        Tell(1000, ("b", 2, 9000), ("B", 1, 9000), ("soon", 3, 5000), ("none", 0, 9000), ("late", 4, 1000));
        Assert.Equal(
            ("soon×3 B×1 b×2", 6, 2),
            (Batches, TimedChocolateService.Count, TimedChocolateService.Find("b")?.count)
        );
        // This answer isn't newer than the last one.
        Tell(1000, ("other", 1, 9000));
        Assert.Equal(6, TimedChocolateService.Count);
        // Four seconds bring 1000 to 5000, the very moment "soon" expires, so a batch is gone at
        // its expiry and not just after it.
        _driver.Run(4);
        Assert.Equal((5000, "B×1 b×2"), (TimedChocolateService.NowMs, Batches));
    }

    [Fact]
    public void What_is_left_after_a_bite_is_what_the_server_says()
    {
        Tell(1000, ("b", 2, 9000));
        // Tell may have raised Changed already, and only what the bite raises is to be counted.
        _told = 0;
        _server.Answer(
            """
            {
                "ok":true,"normalChocolateCount":7,"serverNowMs":6000,
                "timedChocolateBatches":[{"batchId":"b","count":1,"expiresAtMs":9000}],
                "satietyState":{"ok":true,"satiety":31,"maxSatiety":50,"satietyRegenTimer":9}
            }
            """
        );
        Assert.True(Use(1, "b"));
        Assert.Equal(
            ("b×1", 7, 31, 3, false),
            (
                Batches,
                _driver.Find<SaveLoadDataManager>().Server.chocolate,
                _driver.Find<UserCurrencyManager>().Satiety,
                _told,
                TimedChocolateService.HasPendingRequest
            )
        );
        // The idempotency key is random, so only its form can be checked: the prefix and 32
        // hexadecimal digits.
        Assert.Matches(
            """^{"count":1,"mode":"batch","batchId":"b","idempotencyKey":"chocolate:[0-9a-f]{32}"}$""",
            _server.Requests.Single(request => request.Function == "walletUseChocolate").Body
        );
    }

    /// <summary>
    /// The player has refilled his satiety and found a chocolate meanwhile, and the answer knows of neither.
    /// </summary>
    [Fact]
    public void An_answer_that_was_overtaken_is_asked_for_anew()
    {
        const string Now = """{"ok":true,"satiety":41,"maxSatiety":50,"chocolate":5}""";
        ServerAuthorityData save = _driver.Find<SaveLoadDataManager>().Server;
        var answered = new TaskCompletionSource();
        // Holds back the answer to the bite. Once that request is out, Until is completed again,
        // so that the refill below gets its answer at once and overtakes it.
        _server.Until = answered.Task;
        Task<bool> eaten = TimedChocolateService.UseAsync(1, null, false);
        _driver.StepUntil(() => Bites > 0, maxSeconds: 5);
        _server.Until = Task.CompletedTask;
        _server.Usual = "{\"ok\":true,\"data\":" + Now + "}";
        Assert.True(
            _driver.Ask(_ => _driver.Find<UserCurrencyManager>().AddSatietyWithServerAsync(1, "ad", showLoading: false))
        );
        RewardSettlement.ApplyConfirmed([new("chocolate", 1, "persistent", 5)], freshGrant: true);
        // The late answer tells 4 chocolates and 40 satiety, both older than the 5 and 41 the save
        // has by now. Writing them would take the found chocolate and the refill away again. Usual
        // still tells the newer numbers when the service asks anew.
        _server.Answer(
            """{"ok":true,"normalChocolateCount":4,"satietyState":{"ok":true,"satiety":40,"maxSatiety":50}}"""
        );
        answered.SetResult();
        Assert.True(_driver.Ask(_ => eaten));
        _driver.Run(0.1f);
        Assert.Equal((41, 5), (save.satiety, save.chocolate));
    }

    [Fact]
    public void An_unanswered_use_goes_first_and_unchanged()
    {
        // Status 0 with an empty body stands for no answer at all: the server may have eaten the
        // two or not, so the request has to be kept.
        _server.Status = 0;
        _server.Usual = "";
        Assert.False(Use(2, null));
        Assert.True(TimedChocolateService.HasPendingRequest);
        _server.Status = 200;
        _server.Usual = """{"ok":true,"data":{"ok":true}}""";
        // The server has answered for the earlier two, so the new one isn't eaten yet and can be tried again.
        Assert.False(Use(1, "b"));
        // The bodies include the idempotency key. One distinct body therefore means that the
        // repeat carried the old count and the old key, and that the new use wasn't sent.
        Assert.Single(_server.Requests.Select(request => request.Body).Distinct());
        Assert.True(Use(1, "b"));
    }

    /// <summary>
    /// A clear refusal settles the request, be it ok:false within a 200, a 400 or a 404, and it is
    /// dropped. A 503 settles nothing, so the request stays and is sent again later.
    /// </summary>
    [Theory]
    [InlineData(200, """{"ok":true,"data":{"ok":false}}""", false)]
    [InlineData(400, """{"ok":false,"error":{"code":"FAILED_PRECONDITION","message":"expired"}}""", false)]
    [InlineData(404, """{"ok":false,"error":{"code":"NOT_FOUND","message":"no such batch"}}""", false)]
    [InlineData(503, """{"ok":false,"error":{"code":"UNAVAILABLE","message":"later"}}""", true)]
    public void A_refused_use_is_not_in_the_way_of_the_next(int status, string answer, bool isKept)
    {
        _server.Status = status;
        _server.Usual = answer;
        Assert.False(Use(1, null));
        Assert.Equal(isKept, TimedChocolateService.HasPendingRequest);
    }

    [Fact]
    public void Only_one_eats_at_a_time_and_only_when_the_server_knows_all()
    {
        Assert.False(Use(0, null));
        Assert.Equal(0, _told);
        var answered = new TaskCompletionSource();
        _server.Until = answered.Task;
        // The second call comes while the first still waits for its answer. It is turned down
        // without a single step of the game, hence IsCompleted right away.
        Task<bool> first = TimedChocolateService.UseAsync(1, null, false),
            second = TimedChocolateService.UseAsync(1, null, false);
        Assert.True(TimedChocolateService.IsBusy && second.IsCompleted);
        answered.SetResult();
        Assert.True(_driver.Ask(_ => first) && !_driver.Ask(_ => second) && !TimedChocolateService.IsBusy);

        // This refill is booked on the device first, and the 503 keeps the server from confirming
        // it. Eating has to wait for that, so Use fails and no walletUseChocolate goes out, though
        // Changed is still raised twice.
        _driver.Find<UserCurrencyManager>().TryAddSatietyLocalFirst(1, "ad");
        _server.Status = 503;
        _server.Usual = """{"ok":false,"error":{"code":"UNAVAILABLE"}}""";
        _told = 0;
        int asked = Bites;
        Assert.False(Use(1, null));
        Assert.Equal((2, asked), (_told, Bites));
    }

    [Fact]
    public void A_screen_that_fails_keeps_nobody_from_eating()
    {
        TimedChocolateService.Changed += static () => throw new InvalidOperationException("a broken screen");
        Assert.True(Use(1, null));
        Assert.False(TimedChocolateService.IsBusy);
        // The exception of the broken screen is an expected error in the log, so it is removed
        // before the test ends.
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void What_was_never_answered_is_sent_when_the_screen_opens()
    {
        Game.Of<KeyValueStore>().SetText(WaitingKey, """{"count":3,"mode":"auto","batchId":"","idempotencyKey":"k"}""");
        // Answers are taken in order: the first is for the waiting use, the second for the
        // inventory. The other way round, the inventory could still list what that use eats.
        _server.Answer("""{"ok":true,"serverNowMs":5,"timedChocolateBatches":[]}""");
        _server.Answer(
            """{"entries":[],"serverNowMs":6,"timedChocolateBatches":[{"batchId":"b","count":1,"expiresAtMs":9000}]}"""
        );
        _driver.Ask(_ => TimedChocolateService.RefreshAsync());
        Assert.Equal(("walletUseChocolate inventoryGetInventory", "b×1"), (_server.Asked, Batches));
    }

    /// <summary>Nothing else can be eaten while a request waits.</summary>
    [Fact]
    public void A_use_that_can_not_be_read_does_not_wait_for_ever()
    {
        // Any stored text counts as waiting, even one that isn't whole JSON. RefreshAsync drops it
        // without sending a bite.
        Game.Of<KeyValueStore>().SetText(WaitingKey, "{");
        Assert.True(TimedChocolateService.HasPendingRequest);
        _driver.Ask(_ => TimedChocolateService.RefreshAsync());
        Assert.Equal((0, false), (Bites, TimedChocolateService.HasPendingRequest));
    }

    /// <summary>
    /// Time is rounded up to whole seconds and parts that are zero are left out: 59,001 ms become
    /// 60 s and so "1 min", and 7,199,999 ms become 7,200 s and so "2 h".
    /// </summary>
    [Theory]
    [InlineData(0, "Expired")]
    [InlineData(59_001, "1 min left")]
    [InlineData(61_000, "1 min 1 s left")]
    [InlineData(7_199_999, "2 h left")]
    public void The_time_left_is_told(long milliseconds, string told) =>
        Assert.Equal(told, TimedChocolateService.FormatRemaining(milliseconds));

    static void Tell(long now, params (string Id, int Count, long Expires)[] batches) =>
        TimedChocolateService.ApplyInventoryResponse(
            new()
            {
                serverNowMs = now,
                timedChocolateBatches =
                [
                    .. batches.Select(batch => new TimedChocolateBatch
                    {
                        batchId = batch.Id,
                        count = batch.Count,
                        expiresAtMs = batch.Expires,
                    }),
                ],
            }
        );

    bool Use(int count, string? batch) => _driver.Ask(_ => TimedChocolateService.UseAsync(count, batch, false));
}
