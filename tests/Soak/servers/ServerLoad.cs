/*
 * Runs a game server inside this process, lets 64 players repeat whole runs on it for 13 s, and
 * prints the calls a second and their waits. Run loosens the rules, starts the server and makes an
 * Evening for each player. Its Play signs in and repeats PlayRun, which pays for a run, goes
 * through ten floors and wins. The requests after the sign-in go through Ask, which times them and
 * drops those sent outside the measured seconds. Every Evening fills a list of its own, and Run
 * joins the lists at the end.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Server;

/// <summary>
/// Measures a server while many players play one run after the other: their games send all requests of a run, each as
/// soon as the last one is answered.
/// </summary>
static class ServerLoad
{
    /// <summary>
    /// RunPrice goes both into the rules of the server and into the requests that pay, so the two
    /// agree.
    /// </summary>
    const int Players = 64,
        WarmUpSeconds = 3,
        Seconds = 10,
        RunPrice = 10;

    [Trial("--load", "lets 64 players play on a server without pause, and measures how long they wait")]
    public static async Task<int> Run()
    {
        string folder = Directory.CreateTempSubdirectory("soak-load-").FullName;
        // Holds one list for each player, added when he is done, so the tasks don't compete for a
        // shared collection at every request.
        var waits = new ConcurrentBag<List<double>>();
        Content content = ServerContent.Read();
        // The players never pause, so the server mustn't refuse runs for being too many or too fast.
        Economy rules = content.Get<Economy>(Economy.ResourceName);
        // At 10 a run this lasts for 100 million runs, far more than a player can make in 13 s.
        // The rules are changed before the server starts with this content.
        rules.stamina.atFirst = 1_000_000_000;
        rules.stamina.runCost = RunPrice;
        rules.fastestFloorSeconds = 0.0001f;
        await using (
            GameServer server = await GameServer.Start(
                new() { File = Path.Combine(folder, "accounts.db"), Content = content }
            )
        )
        {
            // Taken once the server is running but before the players sign in, so their sign-ins
            // fall into the warm-up.
            long start = Stopwatch.GetTimestamp();
            await Task.WhenAll(
                Enumerable
                    .Range(1, Players)
                    .Select(number => Task.Run(() => new Evening(server, number, start).Play(waits)))
            );
        }
        // The block above has disposed the server by now, so it no longer uses the file in this
        // folder.
        Directory.Delete(folder, recursive: true);
        List<double> all = [.. waits.SelectMany(wait => wait).Order()];
        // The cast keeps the fraction for rounding: 12346 calls in 10 s are 1234.6 a second, told
        // as 1235.
        Trials.Tell(
            new
            {
                players = Players,
                callsASecond = Math.Round(all.Count / (double)Seconds),
                milliseconds = Sorted.Summary(all),
            }
        );
        return 0;
    }

    /// <summary>
    /// One player with his own connection, keys and waits. His requests follow one another, so
    /// these fields need no lock.
    /// </summary>
    sealed class Evening(GameServer server, int number, long start)
    {
        const int Floors = 10,
            LastStageIndex = 49;

        readonly List<double> _waits = [];
        readonly HttpClient _http = new() { BaseAddress = server.Address };
        TestPlayer _player;
        int _keys;

        public async Task Play(ConcurrentBag<List<double>> waits)
        {
            _player = await TestPlayer.SignIn(_http, number);
            // The time is checked between runs, so a run that has begun is completed even after
            // the end. The stage rises with each run up to index 49, and run 60 plays that one
            // again.
            for (int run = 0; Stopwatch.GetElapsedTime(start).TotalSeconds < WarmUpSeconds + Seconds; run++)
                await PlayRun($"run {run}", stage: Math.Min(run, LastStageIndex));
            _http.Dispose();
            waits.Add(_waits);
        }

        /// <summary>
        /// A whole run makes 42 requests: 3 to set out, 33 on the floors and 6 to win. The id ties
        /// them together and differs from run to run of the same player.
        /// </summary>
        async Task PlayRun(string id, int stage)
        {
            await SetOut(id, stage);
            for (int floor = 1; floor <= Floors; floor++)
                await PlayFloor(id, floor);
            await Win(id, stage);
        }

        async Task SetOut(string id, int stage)
        {
            // The answers to these two aren't used; they are asked for the load that they put on
            // the server.
            await Ask<WalletBalancesResponse>("walletGetBalances");
            await Ask<CampaignGetProgressResponse>("gameCampaignGetProgress");
            WalletSatietyResponse paid = await Ask<WalletSatietyResponse>(
                "gameWalletSpendSatiety",
                new WalletSpendSatietyRequest
                {
                    amount = RunPrice,
                    normalStageIndex = stage,
                    clientRunId = id,
                    idempotencyKey = Key(),
                }
            );
            // Without a paid run the later requests would measure something else, so the exception
            // ends the whole trial.
            if (!paid.ok)
                throw new InvalidOperationException($"{id} was refused.");
        }

        async Task PlayFloor(string id, int floor)
        {
            await Ask<SaveCheckpointResponse>(
                "saveCheckpoint",
                new SaveCheckpointRequest
                {
                    runId = id,
                    nextFloor = floor,
                    stageType = 1,
                    survivedFloor1Based = floor,
                }
            );
            // Every change takes a new key, as a repeated one would stand for the same change and
            // not for another.
            await Ask<WalletMutateCurrencyResponse>(
                "gameWalletMutateCurrency",
                new WalletMutateCurrencyRequest
                {
                    currency = "StarGem",
                    delta = 1,
                    reason = "found",
                    idempotencyKey = Key(),
                }
            );
            await Ask<WalletPersistentStateResponse>(
                "gameWalletMutatePersistentCurrency",
                new WalletMutatePersistentCurrencyRequest
                {
                    field = "eventCoin",
                    delta = 1,
                    reason = "found",
                    idempotencyKey = Key(),
                }
            );
            // Floors 3, 6 and 9 send a report, so the sequence numbers rise within a run but have
            // gaps.
            if (floor % 3 == 0)
                await Ask<RunSubmitSessionReportResponse>(
                    "gameRunSubmitClientSessionReport",
                    new RunSubmitSessionReportRequest { runId = id, reportSeq = floor }
                );
        }

        async Task Win(string id, int stage)
        {
            await Ask<StageBossKillResponse>("gameStageBossKillRecord", new StageBossKillRequest { runId = id });
            RunConfirmClearResponse cleared = await Ask<RunConfirmClearResponse>(
                "gameRunConfirmClear",
                new RunConfirmClearRequest
                {
                    runId = id,
                    clearedStageIndex = stage,
                    claimReward = true,
                }
            );
            // A refused clear would mean that the trial measures refusals instead of victories, so
            // it stops here.
            if (!cleared.ok)
                throw new InvalidOperationException($"{id} was not cleared.");
            await Ask<InventoryResponse>(
                "gameInventoryGrantItems",
                new InventoryGrantRequest
                {
                    grants = [new() { itemId = "stone_shard", count = 1 }],
                    reason = "found",
                    idempotencyKey = Key(),
                }
            );
            await Ask<WalletSatietyResponse>("walletGetSatiety");
            await Ask<WalletKeyResponse>("walletGetKeys");
            await Ask<InventoryResponse>("inventoryGetInventory");
        }

        /// <summary>
        /// Sends one request and returns its answer, with its wait noted if it was sent from second
        /// 3 up to, but not including, second 13. One sent at 12.9 s and answered at 13.2 s counts
        /// with 300 ms, while one sent at 2.9 s is left out.
        /// </summary>
        async Task<T> Ask<T>(string function, object? asked = null)
            where T : class
        {
            long sent = Stopwatch.GetTimestamp();
            T answer = await _player.Ask<T>(function, asked);
            // The first answers are slow because the server is still being compiled, and after the end only the last
            // runs are completed.
            if (Stopwatch.GetElapsedTime(start, sent).TotalSeconds is >= WarmUpSeconds and < WarmUpSeconds + Seconds)
                _waits.Add(Stopwatch.GetElapsedTime(sent).TotalMilliseconds);
            return answer;
        }

        /// <summary>
        /// Counts on through all runs of a player, so no key comes twice for him. Other players use
        /// the same numbers for their own accounts.
        /// </summary>
        string Key() => $"{_keys++}";
    }
}
