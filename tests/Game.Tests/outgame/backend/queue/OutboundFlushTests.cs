/*
 * Drives DurableOutboundQueue against a fake server, a fake disk and a clock that the tests set,
 * and checks sending order, waiting times, retry counts and dead letters. The constructor starts a
 * game through Start and signs in account "a". A test queues items with Put, prepares the server's
 * answers, calls Flush and then reads the queue, the requests or the item itself. Start removes
 * the OutboundWatch, so sending begins only where a test asks for it, and _clock.Begin has to be
 * moved before a waiting item becomes due.
 */
using System.Text;
using OutGame.Backend;
using Xunit;

/// <summary>In which order things are sent, and what becomes of them after each answer.</summary>
public sealed class OutboundFlushTests : IDisposable
{
    /// <summary>
    /// Refused is counted and tried again, while Unwanted ends the message, so that the drain test
    /// finds nothing left.
    /// </summary>
    const string Refused = """{"ok":false,"error":{"code":"FAILED_PRECONDITION"}}""",
        Unwanted = """{"ok":false,"error":{"code":"NOT_FOUND"}}""";

    /// <summary>
    /// Outlives a driver: the restart test starts a second game on the same files, and DeadLetters
    /// reads them directly.
    /// </summary>
    readonly ForgetfulFiles _disk = new();
    readonly WallClock _clock = new(new(2026, 6, 1, 12, 0, 0, TimeSpan.Zero));
    GameDriver _driver;
    InstantServer _server = new();

    public OutboundFlushTests() => _driver = Start();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Failures_are_counted_and_wait_longer_each_time()
    {
        _server.Usual = Refused;
        QueueItem change = Put("change", QueueItemType.BlessSetUnlock),
            entry = Put("entry", QueueItemType.HeroDictionaryClaim, """{"achievementId":"h"}""");
        var waits = new List<long>();
        for (int failure = 1; failure < 10; failure++)
        {
            Flush();
            waits.Add((change.nextAttemptUnixMs - _clock.Begin.ToUnixTimeMilliseconds()) / 1000);
            // A minute is as long as the longest wait, 60 seconds, so both items are due again in
            // each round and their counts rise together.
            _clock.Begin += TimeSpan.FromMinutes(1);
        }
        Assert.Equal([2, 4, 8, 30, 60, 60, 60, 60, 60], waits);
        Assert.Equal((9, 9), (change.retryCount, entry.retryCount));

        // The tenth is the last for one, and the other is kept for ever.
        _server.Answer("""{"ok":false,"error":"ERR_TOO_EARLY"}""");
        Flush();
        Assert.Contains("ERR_TOO_EARLY", Assert.Single(_driver.Log.Errors));
        _clock.Begin += TimeSpan.FromMinutes(1);
        Flush();
        Assert.Equal(["entry"], Waiting);
        Assert.Equal(10, entry.retryCount);
        Assert.Equal("change", Assert.Single(DeadLetters()).idempotencyKey);
        ForgetErrors();
    }

    [Theory]
    [InlineData("INTERNAL")]
    [InlineData("UNAUTHENTICATED")]
    public void A_mistake_of_the_server_costs_nobody_a_change(string code)
    {
        // Three dollar signs make three braces the placeholder, so the single brace and the
        // closing pair stay plain text. INTERNAL gives {"ok":false,"error":{"code":"INTERNAL"}}.
        _server.Usual = $$$"""{"ok":false,"error":{"code":"{{{code}}}"}}""";
        QueueItem change = Put("change", QueueItemType.BlessSetUnlock);
        var waits = new List<long>();
        for (int failure = 0; failure < 30; failure++)
        {
            Flush();
            waits.Add(change.nextAttemptUnixMs - _clock.Begin.ToUnixTimeMilliseconds());
            _clock.Begin = DateTimeOffset.FromUnixTimeMilliseconds(change.nextAttemptUnixMs);
        }
        // Equality with its own sorted copy means that no wait is shorter than the one before it.
        // The waits grow from one second to a minute while retryCount stays 0, so these failures
        // bring the item no nearer to the dead letters.
        Assert.Equal(waits.Order(), waits);
        Assert.Equal((1000, 60_000, 0), (waits[0], waits[^1], change.retryCount));
        _server.Usual = """{"ok":true,"data":{"ok":true}}""";
        Flush();
        Assert.Empty(Waiting);
    }

    [Fact]
    public void The_next_run_is_paid_when_the_clear_before_it_has_counted()
    {
        QueueItem clear = Put("clear", QueueItemType.RunConfirmClear, """{"runId":"q","useV2":true}""");
        Put(
            "spend",
            QueueItemType.WalletSpendSatiety,
            """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5}"""
        );
        _server.Answer("""{"ok":false,"error":"ERR_RUN_SESSION_PENDING"}""");
        Flush();
        // Sends nothing: the clear isn't due yet, and the spend for the next run may not pass it.
        Flush();
        Assert.Equal("gameRunConfirmClear", _server.Asked);
        _clock.Begin = DateTimeOffset.FromUnixTimeMilliseconds(clear.nextAttemptUnixMs);
        _server.Answer("""{"ok":true}""");
        _server.Answer("""{"ok":true,"runId":"r","maxSatiety":50}""");
        Flush();
        Assert.Equal("gameRunConfirmClear gameRunConfirmClear gameWalletSpendSatiety", _server.Asked);
        Assert.Empty(Waiting);
    }

    [Theory]
    [InlineData(0, "")]
    [InlineData(200, "<html>Welcome on board! Please sign in.</html>")]
    [InlineData(502, "")]
    public void Where_the_server_did_not_reply_nothing_counts_and_nothing_overtakes(int status, string text)
    {
        // Three ways of having no usable answer: status 0, a web page with status 200, and an
        // empty 502. None is a verdict on the item, so none may count against it.
        _server.Status = status;
        _server.Usual = text;
        QueueItem first = Put("first", QueueItemType.BlessSetUnlock);
        for (int minute = 0; minute < 20; minute++)
        {
            Flush();
            Put($"later {minute}", QueueItemType.BlessSetUnlock);
            // Must not send the newcomer, though it has never failed itself: the first item is
            // still waiting out its 30 seconds.
            Flush();
            Assert.Equal(0, first.retryCount);
            Assert.Equal(30, (first.nextAttemptUnixMs - _clock.Begin.ToUnixTimeMilliseconds()) / 1000);
            _clock.Begin += TimeSpan.FromSeconds(31);
        }
        Assert.All(_server.Requests, request => Assert.Contains("first", request.Body));
        _server.Status = 200;
        _server.Usual = """{"ok":true,"data":{"ok":true}}""";
        // Forgets the failed tries, so that the count below is that of one flush: the first item
        // and 20 later ones, 21 in all.
        _server.Requests.Clear();
        Flush();
        Assert.Equal(21, _server.Requests.Count);
        Assert.Empty(Waiting);
    }

    [Fact]
    public void A_stamina_spend_holds_back_all_behind_it()
    {
        Put("before", QueueItemType.BlessSetUnlock);
        QueueItem spend = Put(
            "spend",
            QueueItemType.WalletSpendSatiety,
            """{"clientRunSessionVersion":1,"amount":10,"clientRunId":"r","clientRunSeed":4,"clientKarmaRngSeed":5}"""
        );
        Put("behind", QueueItemType.BlessSetUnlock);
        _server.Answer("""{"ok":true}""");
        _server.AnswerRaw(Refused);
        Flush();
        Flush();
        // Neither flush sends "behind". In the counting test, by contrast, "entry" is sent
        // although "change" ahead of it was refused.
        Assert.Equal("blessSetUnlock gameWalletSpendSatiety", _server.Asked);
        Assert.Equal(["spend", "behind"], Waiting);
        _clock.Begin = DateTimeOffset.FromUnixTimeMilliseconds(spend.nextAttemptUnixMs);
        _server.Answer("""{"ok":true,"runId":"r","maxSatiety":50}""");
        Flush();
        Assert.Empty(Waiting);
    }

    [Fact]
    public void A_refused_program_pauses_its_account_for_eight_seconds()
    {
        QueueItem item = Put("x", QueueItemType.BlessSetUnlock);
        _server.AnswerRaw("""{"ok":false,"error":{"code":"APP_CHECK_REQUIRED"}}""");
        Flush();
        Put("y", QueueItemType.BlessSetUnlock);
        // "y" has never been tried, yet it isn't sent either, since the pause holds for the
        // account and not only for the refused item.
        Flush();
        Assert.Single(_server.Requests);
        Assert.Equal(0, item.retryCount);
        Assert.Equal(8, (item.nextAttemptUnixMs - _clock.Begin.ToUnixTimeMilliseconds()) / 1000);
        _clock.Begin += TimeSpan.FromSeconds(8);
        Flush();
        Assert.Equal("blessSetUnlock blessSetUnlock blessSetUnlock", _server.Asked);
        Assert.Empty(Waiting);
    }

    [Fact]
    public void Whatever_is_added_while_a_message_is_under_way_is_sent_in_the_next_round()
    {
        Put("a", QueueItemType.BlessSetUnlock);
        Put("gone", QueueItemType.BlessSetUnlock);
        // Runs while the first request is under way, and clears itself so that the request for
        // "new" doesn't repeat it.
        _server.Meanwhile = () =>
        {
            _server.Meanwhile = null;
            // Taken back, and something new, while the first is on its way.
            Assert.True(DurableOutboundQueue.RemoveByIdempotencyKey("a", QueueItemType.BlessSetUnlock, "gone"));
            Put("new", QueueItemType.BlessSetUnlock);
            Assert.True(DurableOutboundQueue.IsFlushInProgress);
            // A flush asked for during another one returns a finished task at once and starts no
            // second sending.
            for (int i = 0; i < 2; i++)
                Assert.True(DurableOutboundQueue.TryFlushAsync("a").IsCompletedSuccessfully);
        };
        // One flush is enough for both: it looks at the queue again after the first message, so
        // "gone" is skipped and "new" is found.
        Flush();
        Assert.Equal(
            ["a", "new"],
            _server.Requests.Select(request => new WireJson().Read<BlessSetUnlockRequest>(request.Body).idempotencyKey)
        );
        Assert.Empty(Waiting);
    }

    [Theory]
    [InlineData(-365)]
    [InlineData(365)]
    public void A_clock_that_was_set_keeps_nothing_from_being_sent(int days)
    {
        _server.AnswerRaw(Refused);
        Put("x", QueueItemType.BlessSetUnlock);
        Flush();
        Assert.Single(Waiting);
        // Set back by a year, the clock puts the stored time of the next try about a year ahead.
        // The item must be sent all the same, or a corrected clock would hold it that long.
        _clock.Begin += TimeSpan.FromDays(days);
        Flush();
        Assert.Equal((2, 0), (_server.Requests.Count, Waiting.Length));
    }

    [Fact]
    public void Two_accounts_tell_only_their_own()
    {
        Put("mine", QueueItemType.BlessSetUnlock);
        Put("other", QueueItemType.BlessSetUnlock, uid: "b");
        Flush();
        Assert.Contains("mine", Assert.Single(_server.Requests).Body);
        DurableOutboundQueue.TryFlushAsync("b", TestContext.Current.CancellationToken);
        _driver.Run(1);
        Assert.Single(DurableOutboundQueue.SnapshotForUid("b"));
        _driver.SignIn("b");
        Flush("b");
        Assert.Empty(DurableOutboundQueue.SnapshotForUid("b"));
    }

    [Fact]
    public void Of_an_account_that_is_left_only_results_of_raids_are_still_told()
    {
        Put("quest", QueueItemType.QuestClaimSingle);
        Put("spent", QueueItemType.WalletMutateCurrency);
        Put("raid", QueueItemType.BorderBlockadeSubmitRun);
        Put("other", QueueItemType.WalletMutateCurrency, uid: "b");
        DurableOutboundQueue.ClearForUid("a");
        Assert.Equal(["raid"], Waiting);
        Assert.Single(DurableOutboundQueue.SnapshotForUid("b"));
        Assert.Equal("spent", Assert.Single(DeadLetters()).idempotencyKey);
    }

    [Theory]
    [InlineData("""{"ok":true,"data":{"ok":true,"items":[{"itemId":3001}]}}""", 0, false)]
    [InlineData(Unwanted, 0, false)]
    [InlineData("""{"ok":true,"data":{"error":"ERR_INVENTORY_FULL"}}""", 1, true)]
    [InlineData(Refused, 1, false)]
    public void Before_an_account_is_left_its_finds_are_told_or_it_is_known_why_not(
        string answer,
        int left,
        bool isFull
    )
    {
        Put("stone", QueueItemType.StoneAdd, """{"itemId":3001,"rarity":2}""");
        _server.AnswerRaw(answer);
        // The result is the number of finds still untold. A refusal for good leaves 0 like a
        // success; a full inventory leaves 1 and is also reported by IsWaitingForRoom, which an
        // ordinary refusal isn't.
        Assert.Equal(
            left,
            _driver.Ask(ct => DurableOutboundQueue.TryDrainClaimItemsForAccountBoundaryAsync("a", 5000))
        );
        Assert.Equal(isFull, DurableOutboundQueue.IsWaitingForRoom("a"));
        ForgetErrors();
    }

    [Fact]
    public void Before_an_account_is_left_nothing_waits_for_its_next_try()
    {
        Put("change", QueueItemType.BlessSetUnlock);
        Put("stone", QueueItemType.StoneAdd, """{"itemId":3001,"rarity":2}""");
        _server.AnswerRaw("");
        Flush();
        Assert.Equal(["change", "stone"], Waiting);
        _server.Usual = """{"ok":true,"data":{"ok":true,"items":[{"itemId":3001}]}}""";
        // The clock hasn't moved since the failed flush, so the stone isn't due yet and is told
        // only because the drain disregards the wait.
        Assert.Equal(0, _driver.Ask(ct => DurableOutboundQueue.TryDrainClaimItemsForAccountBoundaryAsync("a", 5000)));
    }

    [Fact]
    public void A_game_that_begins_anew_in_the_middle_tells_each_thing_once()
    {
        for (int i = 0; i < 6; i++)
            Put($"{i}", QueueItemType.BlessSetUnlock);
        _driver.FinishSaving();
        var answered = new TaskCompletionSource();
        // Holds back the answer to the third request for good, since answered is never completed.
        // The flush thus hangs with two items told and one under way.
        _server.Meanwhile = () => _server.Until = _server.Requests.Count == 3 ? answered.Task : Task.CompletedTask;
        DurableOutboundQueue.TryFlushAsync("a", TestContext.Current.CancellationToken);
        _driver.Run(1);
        // Writes down that two items are done; otherwise the next game would find them on disk and
        // tell them again.
        _driver.FinishSaving();
        _driver.Dispose();

        InstantServer before = _server;
        // Has to come before Start, which installs whatever server the field holds.
        _server = new();
        _driver = Start();
        Flush();
        // The third was under way, so it is told again under its own key.
        Assert.Equal(
            ["0", "1", "2", "2", "3", "4", "5"],
            before
                .Requests.Concat(_server.Requests)
                .Select(request => new WireJson().Read<BlessSetUnlockRequest>(request.Body).idempotencyKey)
        );
        Assert.Empty(Waiting);
    }

    static string[] Waiting => [.. DurableOutboundQueue.SnapshotForUid("a").Select(item => item.idempotencyKey)];

    /// <summary>
    /// Also serves as the restart: on the same disk it finds what the last game has saved. The
    /// server is installed before the sign-in, so that requests made for the account reach it.
    /// </summary>
    GameDriver Start()
    {
        GameDriver driver = GameDriver.Start("dim", files: _disk, wallClock: _clock);
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        // Tests say themselves when something is sent.
        driver.Find<OutboundWatch>().Object.Remove(driver.Find<OutboundWatch>());
        FirebaseHttpClient.SetInstanceForTests(_server);
        driver.SignIn("a");
        return driver;
    }

    /// <summary>
    /// Returns the object that the queue itself goes on to change, so tests can read retryCount and
    /// nextAttemptUnixMs from it after a flush.
    /// </summary>
    QueueItem Put(string key, QueueItemType type, string payload = "{}", string uid = "a")
    {
        var item = new QueueItem
        {
            uid = uid,
            type = type,
            idempotencyKey = key,
            payloadJson = payload,
        };
        Assert.True(DurableOutboundQueue.Enqueue(item));
        return item;
    }

    /// <summary>
    /// Steps the game until the task ends, since the sending needs its frames to go on, for at most
    /// 30 real seconds. A flush that fails or is cancelled fails the test.
    /// </summary>
    void Flush(string uid = "a")
    {
        Task sent = DurableOutboundQueue.TryFlushAsync(uid);
        Assert.True(
            SpinWait.SpinUntil(
                () =>
                {
                    _driver.Step();
                    return sent.IsCompleted;
                },
                TimeSpan.FromSeconds(30)
            )
        );
        Assert.True(sent.IsCompletedSuccessfully);
    }

    /// <summary>
    /// Pending writes are finished first, because the dead letters are read from the file and not
    /// from the queue.
    /// </summary>
    List<QueueItem> DeadLetters()
    {
        _driver.FinishSaving();
        return new WireJson()
            .Read<PersistedQueue>(Encoding.UTF8.GetString(_disk.Read("outbound_queue.deadletter.json")))
            .items;
    }

    void ForgetErrors()
    {
        Assert.All(_driver.Log.Errors, error => Assert.Matches("can't be delivered|rejection|rejected", error));
        _driver.Log.Errors.Clear();
    }
}
