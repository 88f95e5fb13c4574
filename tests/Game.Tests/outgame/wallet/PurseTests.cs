/*
 * Checks how the purse keeps the save and the server in agreement when the line is cut, slow or
 * loses messages. Changes made "LocalFirst" are booked in the save at once and wait in a durable
 * queue, seen here through Untold, while requests such as Pay succeed only with the server's
 * answer. The constructor signs in, notes the first balances and cuts the line, so a test that
 * needs the server must mend it first. TellAll then runs the game until the queue is empty, and
 * the balances are compared.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What a newcomer owns, on the real server. The line is cut until a test mends it.</summary>
public sealed class PurseTests : IDisposable
{
    /// <summary>How many golden keys a newcomer has, and how many dimension keys.</summary>
    const int FirstKeys = 3;
    /// <summary>
    /// The driver is made before the constructor's body runs, since all other fields are read from
    /// its game.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly ServerAuthorityData _save;
    readonly UserCurrencyManager _purse;
    /// <summary>
    /// Noted before any test trades, so that expected balances are written as differences from
    /// them.
    /// </summary>
    readonly int _gems,
        _satiety;

    public PurseTests()
    {
        _driver.SignInWithPurse();
        _save = _driver.Find<SaveLoadDataManager>().Server;
        _purse = _driver.Find<UserCurrencyManager>();
        _gems = _save.starGem;
        _satiety = _save.satiety;
        // Cut after signing in, because the first balances have to come from the server.
        _driver.Server.IsCut = true;
    }

    /// <summary>What still waits to be told to the server.</summary>
    static IEnumerable<string> Untold =>
        DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Select(item => $"{item.type} {item.payloadJson}");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Without_a_line_all_is_earned_and_spent_at_once_and_waits_to_be_told()
    {
        int seeds = 0;
        _purse.OnStarSeedChanged += now => seeds = now;
        Assert.True(_purse.TryModifyCurrencyLocalFirst("star_seed", 7, "karma", null));
        // Spends the gems to the last one, which must be allowed. Names are taken as "star_seed"
        // and as "StarGem", and the queue holds one spelling.
        Assert.True(_purse.TryModifyCurrencyLocalFirst("StarGem", -_gems, "x", " k "));
        Assert.True(_purse.TrySpendKeyLocalFirst("golden_key", 2, "entry"));
        Assert.True(_purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 0, 5));
        Assert.Equal(
            (7, 7, 0, FirstKeys - 2, _satiety - 10),
            (seeds, _save.starSeed, _save.starGem, _save.goldenKey, _save.satiety)
        );
        // The queue keeps the order of the deeds. The texts are compared whole, so a renamed,
        // added or moved field in a payload fails here.
        Assert.Equal(
            [
                """WalletMutateCurrency {"currency":"StarSeed","delta":7,"reason":"karma"}""",
                $$"""WalletMutateCurrency {"currency":"StarGem","delta":{{-_gems}},"reason":"x"}""",
                """WalletSpendKey {"keyType":"goldenKey","amount":2,"source":"entry"}""",
                """WalletSpendSatiety {"clientRunSessionVersion":1,"amount":10,"selectedCharacterType":0"""
                    + ""","suppressRunIdAssignment":true,"normalStageIndex":-1"""
                    + ""","clientRunId":"","clientRunSeed":0,"clientKarmaRngSeed":0"""
                    + ""","rewardMultiplier":1,"rewardScale":1"""
                    + ""","route":{"chapterId":"","difficulty":0,"stageIndex":0}}""",
            ],
            Untold
        );
    }

    [Fact]
    public void What_is_not_there_cannot_be_spent_and_the_server_hears_nothing_of_it()
    {
        // One gem more than there is. The other refusals are an unknown currency, too many keys,
        // too much satiety and a refill of zero.
        Assert.False(_purse.TryModifyCurrencyLocalFirst("StarGem", -_gems - 1, "x", null));
        Assert.False(_purse.TryModifyCurrencyLocalFirst("gold", 1, "x", null));
        Assert.False(_purse.TrySpendKeyLocalFirst("golden_key", FirstKeys + 1, "x"));
        // Here only the game's own spelling of a key counts.
        Assert.False(_purse.TrySpendKeyLocalFirst("goldenKey", 1, "x"));
        Assert.False(_purse.TrySpendSatietyLocalFirstForRun(_satiety + 1, 0, "x", true, 1, 1));
        // The purse returns only false and keeps the reason here.
        Assert.Equal("ERR_INSUFFICIENT_SATIETY_LOCAL", _purse.LastSpendSatietyError);
        Assert.False(_purse.TryAddSatietyLocalFirst(0, "ad"));
        // A change that was refused must not be queued, or the server would book what the save has
        // not.
        Assert.Empty(Untold);
        Assert.Equal((_gems, FirstKeys, _satiety), (_save.starGem, _save.goldenKey, _save.satiety));
    }

    [Fact]
    public void Only_a_refill_takes_satiety_beyond_its_maximum()
    {
        Assert.True(_purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 0, 5));
        Assert.True(_purse.TryAddSatietyLocalFirst(15, "found"));
        // A newcomer is full, so 10 less and 15 more would be 5 too many, and these are cut off.
        Assert.Equal(_satiety, _save.satiety);
        // The source decides: with "ad" the same 15 are added on top of the full amount.
        Assert.True(_purse.TryAddSatietyLocalFirst(15, "ad"));
        Assert.Equal(_satiety + 15, _save.satiety);
    }

    [Fact]
    public void What_the_server_does_not_know_yet_is_not_lost_when_it_tells_its_own()
    {
        // One change of each sort waits in the queue when the line is mended, so the server may
        // answer with balances that lack them.
        _purse.TryModifyCurrencyLocalFirst("StarSeed", 7, "karma", null);
        _purse.TrySpendKeyLocalFirst("golden_key", 1, "entry");
        _purse.TryAddSatietyLocalFirst(5, "ad");
        _driver.Server.IsCut = false;
        Assert.True(
            _driver.Ask(_ => _purse.SyncBalancesAsync(silent: true))
                && _driver.Ask(_ => _purse.RefreshKeysFromCloudAsync(false))
                && _driver.Ask(_ => _purse.RefreshSatietyFromCloudAsync(false))
        );
        // The server's numbers with the waiting changes added. The dimension keys were not touched
        // and show that nothing is booked on the wrong kind.
        Assert.Equal(
            (7, _gems, FirstKeys - 1, FirstKeys, _satiety + 5),
            (_save.starSeed, _save.starGem, _save.goldenKey, _save.dimensionKey, _save.satiety)
        );
    }

    [Fact]
    public void The_gems_that_are_shown_stand_still_while_the_server_learns_of_each_payment()
    {
        for (int payment = 0; payment < 5; payment++)
            _purse.TryModifyCurrencyLocalFirst("StarGem", -10, "x", null);
        HashSet<int> shown = [];
        // Listens only after the five payments, whose own steps would otherwise be among the
        // numbers.
        _purse.OnStarGemChanged += now => shown.Add(now);
        _driver.Server.IsCut = false;
        TellAll();
        // The server learns of one payment after the other. A game that showed its balance as it
        // came would jump back up, for example to 40 gems less, so a single number may ever be
        // shown.
        Assert.Equal(_gems - 5 * 10, Assert.Single(shown));
    }

    [Fact]
    public void A_run_that_could_not_be_played_on_costs_nothing_also_without_a_line()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.EnsureClientRunSessionForNormalRun(0, "test");
        // Kept for the question at the end, since the reset below ends this run.
        string run = save.ActiveRun.runId;
        Assert.True(_purse.TrySpendSatietyLocalFirstForRun(RunEntry.Price, 0, "test", false, 1, 1));
        Assert.Equal(_satiety - RunEntry.Price, _save.satiety);
        // The price is given back before the reset, while the run it belongs to is still the
        // active one.
        _purse.Runs.GiveBack(2, 3);
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Assert.Equal(_satiety, _save.satiety);
        _driver.Server.IsCut = false;
        _driver.FinishSaving();
        // Payment and return both wait in the queue. The server must hear of them before it can be
        // asked what it thinks.
        _driver.StepUntil(() => !Untold.Any(), maxSeconds: 120);
        Assert.True(_driver.Ask(_ => _purse.RefreshSatietyFromCloudAsync(false)));
        // The server has to agree on both: the full satiety, and no run that could be continued.
        Assert.Equal(
            (_satiety, false),
            (_save.satiety, _driver.Ask(ct => BackendClients.Save.ValidateContinueAsync(run, ct)).runInProgress)
        );
    }

    [Fact]
    public void A_purchase_waits_for_the_server_and_is_paid_once_when_its_answer_is_lost()
    {
        const int Price = 90;
        // The line is still cut. A purchase isn't booked ahead like other changes, so it fails and
        // the gems stay.
        Assert.False(Pay(Price));
        Assert.Equal(_gems, _save.starGem);
        _driver.Server.IsCut = false;
        // Without an answer the purse is read anew, and that may reach the server.
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.LostAnswers = 1;
        Assert.False(Pay(Price));
        // The server took the gems at the first try, though its answer was lost. The same purchase
        // again succeeds without a second payment, so 90 are gone and not 180.
        Assert.True(Pay(Price));
        Assert.Equal(_gems - Price, _save.starGem);
    }

    /// <summary>Also while the server hasn't answered for gems that were found before.</summary>
    [Fact]
    public void Two_presses_are_one_payment()
    {
        const int Price = 90,
            Found = 5;
        _driver.Server.IsCut = false;
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        // The request that tells of the found gems gets lost, so the payments start while that
        // change is still unsettled.
        _driver.Server.LostRequests = 1;
        _purse.TryModifyCurrencyLocalFirst("StarGem", Found, "found", null);
        // Both callers hear that it is paid, but the gems go down by 90 once.
        Assert.Equal(
            [true, true],
            _driver.Ask(_ =>
                Task.WhenAll(
                    _purse.RequestSpendStarGemAsync(Price, "Revive"),
                    _purse.RequestSpendStarGemAsync(Price, "Revive")
                )
            )
        );
        Assert.Equal(_gems + Found - Price, _save.starGem);
    }

    /// <summary>
    /// Without a key, two equal gifts under way at the same time count as one request. Different
    /// keys mark them as two gifts.
    /// </summary>
    [Theory]
    [InlineData(null, null, 1)]
    [InlineData("one", "other", 2)]
    public void Two_equal_gifts_at_once_are_one_unless_their_keys_differ(string? first, string? second, int gifts)
    {
        _driver.Server.IsCut = false;
        _driver.Ask(_ => Task.WhenAll(Give(first), Give(second)));
        Assert.Equal(gifts, _driver.Server.Calls.Count(static call => call.Function == "gameWalletMutateCurrency"));

        Task<bool> Give(string? key) => _purse.RequestAddStarGemAsync(10, "mail", showLoading: false, key);
    }

    /// <summary>Whoever refills satiety brings his own key, to try again with it after a restart.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("k")]
    public void Gems_that_were_found_a_moment_ago_can_be_spent(string? key)
    {
        const int Found = 5;
        _driver.Server.IsCut = false;
        _driver.Find<SaveLoadDataManager>().EnsureClientRunSessionForNormalRun(0, "test");
        Assert.True(_purse.TrySpendSatietyLocalFirstForRun(RunEntry.Price, 0, "test", false, 1, 1));
        Assert.True(_purse.TryModifyCurrencyLocalFirst("StarGem", Found, "found", null));
        // The server began with fewer gems than are asked for here. It must hear of the five found
        // ones before the payment, or it would have to refuse.
        Assert.True(_driver.Ask(_ => _purse.Currencies.Change(ItemIDType.StarGem, -_gems - Found, "Revive", key)));
        Assert.Equal(0, _save.starGem);
    }

    [Fact]
    public void A_refused_purchase_shows_how_many_gems_there_really_are()
    {
        _driver.Server.IsCut = false;
        // The save claims 500 gems that the server doesn't have, so the purse lets the request go
        // out and the server refuses it.
        _save.starGem = _gems + 500;
        Assert.False(Pay(_gems + 500));
        // The true number is taken over a moment after the refusal.
        _driver.Run(0.1f);
        Assert.Equal(_gems, _save.starGem);
    }

    [Fact]
    public void The_server_can_be_asked_to_take_keys_and_a_refusal_tells_how_many_there_are()
    {
        _driver.Server.IsCut = false;
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.ClearPendingCollectionInventoryPin();
        Assert.True(_driver.Ask(_ => _purse.TrySpendKeyWithServerAsync("golden_key", 2, showLoading: true)));
        // 3 - 2 = 1 key is left, too few for another two.
        Assert.False(_driver.Ask(_ => _purse.TrySpendKeyWithServerAsync("golden_key", 2, showLoading: false)));
        Assert.False(_driver.Ask(_ => _purse.AddKeyWithServerAsync("root_key", 1, "cheat", showLoading: false)));
        // It was cleared above, and neither spending nor the refusals may set it again.
        Assert.False(save.HasPendingCollectionInventoryPin());
        Assert.Equal((FirstKeys - 2, 0), (_save.goldenKey, _save.rootKey));
    }

    [Theory]
    [InlineData(ItemIDType.GoldenKey)]
    [InlineData(ItemIDType.StarGem)]
    public void What_is_paid_twice_with_the_same_key_is_paid_once(ItemIDType thing)
    {
        _driver.Server.IsCut = false;
        int before = ItemManager.Instance.GetItemCount(thing);
        // The second call succeeds like the first, because the server knows its key "k" already,
        // but it takes nothing.
        for (int call = 0; call < 2; call++)
            Assert.True(_driver.Ask(_ => ThingPlaces.Of(thing)!.Change(thing, -1, "spend", "k")));
        _driver.Run(0.1f);
        Assert.Equal(before - 1, ItemManager.Instance.GetItemCount(thing));
    }

    /// <summary>Answers about satiety tell the keys, too. This one was asked for before the key was spent.</summary>
    [Fact]
    public void A_spent_key_doesnt_come_back_with_a_late_answer_about_satiety()
    {
        _driver.Server.IsCut = false;
        _driver.Ask(_ => _purse.Keys.Read());
        int keys = _purse.GoldenKey;
        // The ticket marks when the answer was asked for, so it has to be taken before the key is
        // spent. Handing it over with the answer lets the purse see that the key count is too old.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        WalletSatietyResponse late = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.True(_driver.Ask(_ => _purse.Keys.Spend(ItemIDType.GoldenKey, 1)));
        _purse.Stamina.TakeChange(late, asked);
        Assert.Equal(keys - 1, _purse.GoldenKey);
    }

    [Fact]
    public void The_server_can_be_asked_to_take_and_give_satiety()
    {
        _driver.Server.IsCut = false;
        // Satiety is then spent without beginning a run, so the run below has neither a start nor
        // a name.
        _purse.SuppressRunIdAssignmentForNextSatietySpend = true;
        Assert.True(_driver.Ask(_ => _purse.TrySpendSatietyWithServerAsync(20, 0, showLoading: false)));
        ActiveRunData run = _driver.Find<SaveLoadDataManager>().ActiveRun;
        Assert.Equal((0, ""), (run.runStartedAtTicks, run.runId));
        // That was for one time only: the next one begins a run.
        Assert.True(_driver.Ask(_ => _purse.TrySpendSatietyWithServerAsync(RunEntry.Price, 0, showLoading: false)));
        Assert.True(run is { runStartedAtTicks: > 0, runId.Length: > 0 });
        Assert.True(_driver.Ask(_ => _purse.AddSatietyWithServerAsync(10, "ad", showLoading: false)));
        // The second refill of this kind is refused. Its reason is found in the same property as
        // that of a refused spending.
        Assert.False(_driver.Ask(_ => _purse.AddSatietyWithServerAsync(10, "ad", showLoading: false)));
        Assert.Equal(
            (_satiety - 20 - RunEntry.Price + 10, "ERR_LIMIT_REACHED"),
            (_save.satiety, _purse.LastSpendSatietyError)
        );
    }

    [Fact]
    public void A_refusal_that_holds_only_its_reason_takes_nothing_away()
    {
        // An answer with nothing but an error has zeros in its number fields. Taking them over
        // would empty the purse.
        _purse.ApplyWalletSatietyResponse(new() { error = "ERR" }, false, false, false);
        _purse.ApplyWalletKeyResponse(new() { error = "ERR" });
        Assert.Equal((_satiety, FirstKeys, FirstKeys), (_save.satiety, _save.goldenKey, _save.dimensionKey));
        _driver.Server.IsCut = false;
        // The keys are read from the server instead.
        _purse.ApplyWalletKeyResponse(new() { error = "ERR" });
        // Set to zero before the game runs on, so that the three keys can only come from a new
        // reading.
        _save.goldenKey = 0;
        _driver.Run(0.1f);
        Assert.Equal(FirstKeys, _save.goldenKey);
    }

    /// <summary>
    /// Mixes 120 random trades and troubles. The seed fixes their order, so a failure can be
    /// repeated. Another call to the random numbers in Trade or Trouble changes the whole course.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Whatever_happens_to_the_line_both_sides_count_the_same_in_the_end(int seed)
    {
        var chance = new Random(seed);
        ServerLine line = _driver.Server;
        for (int deeds = 0; deeds < 120; deeds++)
        {
            // Numbers 0 to 4 of 12 bring trouble, so about five deeds in twelve disturb the line
            // and the others trade.
            if (chance.Next(12) < 5)
                Trouble(line, chance);
            else
                Trade(chance);
            _driver.Run(0.1f);
        }
        // Whatever trouble is left over must end here, or the queue might never empty and the last
        // readings could be lost.
        line.IsCut = false;
        line.IsDouble = false;
        line.DelaySeconds = 0;
        line.LostAnswers = 0;
        TellAll();
        // Requests that were sent directly aren't in the queue, so they get time of their own to
        // finish.
        _driver.Run(20);
        // The server itself is asked, since the save is what is being tested.
        WalletSatietyResponse satiety = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        int gems = _driver.Balance("StarGem");
        Assert.Equal((gems, satiety.satiety, satiety.goldenKey), (_save.starGem, _save.satiety, _save.goldenKey));
        // At least one gem must have been spent, or the two sides would agree without having been
        // tried.
        Assert.InRange(gems, 0, _gems - 1);
        // The server refuses more advertisements than a day has, and the game logs each refusal.
        _driver.Log.Errors.RemoveAll(static error => error.Contains("WalletAddSatiety"));
    }

    [Fact]
    public void A_run_that_the_server_refuses_leaves_nothing_behind()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        _driver.Server.IsCut = false;
        // Another device has spent the satiety, and this one doesn't know.
        _driver.Ask(ct =>
            BackendClients.Wallet.SpendSatietyAsync(new() { amount = _satiety - 5, suppressRunIdAssignment = true }, ct)
        );
        _driver.Server.IsCut = true;
        save.ActiveRun.runId = "r";
        save.ActiveRun.runSeed = 4;
        save.ActiveRun.karmaRng = new()
        {
            seed = 5,
            catalogVersion = "1",
            algorithmVersion = "1",
        };
        // The save can pay this price and the server can't, so the run begins here and is refused
        // later.
        Assert.True(_purse.TrySpendSatietyLocalFirstForRun(RunEntry.Price, 0, "camp_dungeon_entry", false, 1, 1));
        save.ActiveRun.runInProgress = true;
        Assert.Equal(_satiety - RunEntry.Price, _save.satiety);
        // Two reports of the refused run and one of another run wait behind the payment. The first
        // two must vanish with their run.
        Leave(
            QueueItemType.RunRecordDeath,
            new DurableOutboundQueue.RunRecordDeathPayload { runId = "r", claimReward = true }
        );
        Leave(
            QueueItemType.RunSubmitSessionReport,
            new DurableOutboundQueue.RunSubmitSessionReportPayload { requestJson = """{"runId":"r","reportSeq":1}""" }
        );
        Leave(QueueItemType.RunRecordClear, new DurableOutboundQueue.RunRecordClearPayload { runId = "other" });

        _driver.Server.IsCut = false;
        // One item may stay in the queue, the clear of the other run, so waiting for an empty
        // queue would never end.
        TellAll(butFor: 1);
        // The run is gone, and the satiety is the server's five and not the save's own count.
        Assert.Equal(("", false, 5), (save.ActiveRun.runId, save.ActiveRun.runInProgress, _save.satiety));
        Assert.Contains("other", Assert.Single(Untold));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    /// <summary>
    /// Waits for the server's answer and tells whether the gems were paid.
    /// </summary>
    bool Pay(int gems) => _driver.Ask(_ => _purse.RequestSpendStarGemAsync(gems, "Revive"));

    /// <summary>Something is earned, spent or read anew.</summary>
    void Trade(Random chance)
    {
        // The requests to the server aren't waited for, so several can be under way when the next
        // deed comes. The seventh number falls to the default, a payment booked ahead.
        switch (chance.Next(7))
        {
            case 0:
                _purse.TrySpendSatietyLocalFirstForRun(chance.Next(1, 5), 0, "event_mode_entry", true, 1, 1);
                break;
            case 1:
                _purse.TryAddSatietyLocalFirst(10, "ad");
                break;
            case 2:
                _purse.TrySpendKeyLocalFirst("golden_key", 1, "entry");
                break;
            case 3:
                _purse.RequestSpendStarGemAsync(chance.Next(1, 9), "Revive");
                break;
            case 4:
                _purse.SyncBalancesAsync(silent: true);
                break;
            case 5:
                _purse.RefreshKeysFromCloudAsync(showLoading: false);
                break;
            default:
                _purse.TryModifyCurrencyLocalFirst("StarGem", -chance.Next(1, 9), "x", null);
                break;
        }
    }

    void Trouble(ServerLine line, Random chance)
    {
        // Cut and double are switched over, so a later deed can end what an earlier one began. The
        // delay is 0, 1 or 2 seconds, and the default lets up to four seconds pass undisturbed.
        switch (chance.Next(5))
        {
            case 0:
                line.IsCut = !line.IsCut;
                break;
            case 1:
                line.IsDouble = !line.IsDouble;
                break;
            case 2:
                line.DelaySeconds = chance.Next(3);
                break;
            case 3:
                line.LostAnswers = 1;
                break;
            default:
                _driver.Run(chance.Next(5));
                break;
        }
    }

    /// <summary>
    /// Only what is on the disk is told, and the disk works beside the game. So the game waits for it each second.
    /// </summary>
    void TellAll(int butFor = 0)
    {
        const int MostSeconds = 300;
        // A queue that doesn't empty within 300 seconds of game time fails the test and lists what
        // still waits.
        for (int seconds = 0; Untold.Count() > butFor; seconds++)
        {
            Assert.True(seconds < MostSeconds, string.Join('\n', Untold));
            _driver.FinishSaving();
            _driver.Run(1);
        }
    }

    /// <summary>
    /// Puts an item into the queue as if the game had left it there. Its key is the name of its
    /// type, so two items of one type would share a key.
    /// </summary>
    static void Leave(QueueItemType type, object payload) =>
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = AuthRuntimeContext.Uid,
                type = type,
                idempotencyKey = $"{type}",
                payloadJson = new WireJson().Write(payload),
            }
        );
}
