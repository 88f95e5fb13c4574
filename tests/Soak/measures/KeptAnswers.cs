/*
 * Fills a server's database with one player's requests, then reads from the file how much is kept
 * for each function on average. Wish does the filling: it gives the player many pieces, changes
 * the protection of one with each wish, and lets PlayRun win a run at every tenth. Run shuts that
 * server down before it measures the file, and then times a second one on the same file. The trial
 * fails if any function's average exceeds MostBytes.
 */
using System.Diagnostics;
using Microsoft.Data.Sqlite;
using Server;

/// <summary>
/// Measures how much the server keeps of each answer. It keeps every key for ever, and with it what it couldn't read
/// again. That decides how large the database grows, and how long the server takes to start.
/// </summary>
static class KeptAnswers
{
    /// <summary>
    /// An answer kept with all 600 pieces would be far above MostBytes, which leaves less than two
    /// bytes for each piece.
    /// </summary>
    const int Pieces = 600,
        AtOnce = 200,
        MostBytes = 1000,
        Ruby = 10201,
        RunCost = 10;

    [Trial(
        "--kept-answers",
        "lets a player who owns a lot send that many requests, and measures what is kept of each answer and "
            + "how long the server then takes to start"
    )]
    public static async Task<int> Run(int wishes = 200)
    {
        string folder = Directory.CreateTempSubdirectory("soak-kept-").FullName,
            file = Path.Combine(folder, "accounts.db");
        Content content = ServerContent.Read();
        Economy rules = content.Get<Economy>(Economy.ResourceName);
        // Stamina has to last for all runs: 200 wishes bring 20 of them, which cost 10 each and
        // thus 200 together.
        rules.stamina.atFirst = 1_000_000_000;
        rules.stamina.runCost = RunCost;
        // PlayRun reports its win right after the start, so the shortest time allowed for a floor
        // must be almost nothing.
        rules.fastestFloorSeconds = 0.0001f;
        var settings = new ServerSettings
        {
            File = file,
            Content = content,
            IsForDevelopers = true,
        };
        await using (GameServer server = await GameServer.Start(settings))
            await Wish(server, wishes);
        var bytes = new SortedDictionary<string, double>(StringComparer.Ordinal);
        // Without pooling, disposing of the connection closes the file, so the folder can be
        // deleted at the end.
        await using (var database = new SqliteConnection($"Data Source={file};Pooling=False"))
        {
            database.Open();
            using SqliteCommand average = database.CreateCommand();
            // Groups by what stands before the first slash: "a/b/c" belongs to "a", and names
            // without a slash are left out. For text, SQLite's length counts characters.
            average.CommandText =
                "select substr(name, 1, instr(name, '/') - 1) as function, avg(length(name) + length(text)) from "
                + "entries where name like '%/%' group by function";
            using SqliteDataReader row = average.ExecuteReader();
            while (row.Read())
                bytes[row.GetString(0)] = Math.Round(row.GetDouble(1));
        }
        // Taken before the second start, so that this can't change the size.
        double megabytes = Math.Round(new FileInfo(file).Length / 1e6, 1);
        long start = Stopwatch.GetTimestamp();
        // The same settings lead to the same file, so this server starts with everything that was
        // kept. The time measured includes its shutdown.
        await using (GameServer again = await GameServer.Start(settings)) { }
        Trials.Tell(
            new
            {
                wishes,
                megabytes,
                startMilliseconds = Math.Round(Stopwatch.GetElapsedTime(start).TotalMilliseconds),
                bytes,
            }
        );
        Directory.Delete(folder, recursive: true);
        // The worst function decides: averages of 300 and 1200 fail, though together they average
        // 750.
        return bytes.Values.Max() <= MostBytes ? 0 : 1;
    }

    static async Task Wish(GameServer server, int wishes)
    {
        using var http = new HttpClient { BaseAddress = server.Address };
        TestPlayer player = await TestPlayer.SignIn(http);
        for (int i = 0; i < Pieces; i += AtOnce)
            await player.Ask<EquipmentMutationResponse>(
                "equipmentAddBatch",
                new EquipmentAddBatchRequest
                {
                    entries = [.. Enumerable.Repeat(new EquipmentAddBatchEntry { itemId = Ruby }, AtOnce)],
                }
            );
        List<EquipmentEntryFb> owned = (await player.Ask<EquipmentStateResponse>("equipmentGetState")).items;
        for (int wish = 0; wish < wishes; wish++)
        {
            // A new key makes each wish a request of its own instead of a repetition of an earlier
            // one.
            string key = $"{Guid.NewGuid()}";
            // Goes through the pieces in turn and begins again after the last. Even wishes set the
            // protection, odd ones lift it.
            await player.Ask<EquipmentMutationResponse>(
                "equipmentSetProtected",
                new EquipmentSetProtectedRequest
                {
                    instanceId = owned[wish % owned.Count].instanceId,
                    isProtected = wish % 2 == 0,
                    idempotencyKey = key,
                }
            );
            if (wish % 10 == 0)
                await PlayRun(player, key);
        }
    }

    /// <summary>Wins a run, and finds one thing of each kind on the way.</summary>
    static async Task PlayRun(TestPlayer player, string key)
    {
        // The key also serves as the id of the run, by which the last request says what was
        // cleared. So this request must come first.
        await player.Ask<CampaignStartRunResponse>(
            "gameCampaignStartRun",
            new CampaignStartRunRequest
            {
                amount = RunCost,
                route = new() { chapterId = StageManager.FirstChapterId },
                clientRunId = key,
                clientRunSeed = 7,
                clientKarmaRngSeed = 8,
                idempotencyKey = key,
            }
        );
        await player.Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = "StarGem",
                delta = 1,
                reason = "found",
                idempotencyKey = key,
            }
        );
        await player.Ask<WalletPersistentStateResponse>(
            "gameWalletMutatePersistentCurrency",
            new WalletMutatePersistentCurrencyRequest
            {
                field = "eventCoin",
                delta = 1,
                reason = "found",
                idempotencyKey = key,
            }
        );
        await player.Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = "stone_shard", count = 1 }],
                reason = "found",
                idempotencyKey = key,
            }
        );
        await player.Ask<RunConfirmClearResponse>(
            "gameRunConfirmClear",
            new RunConfirmClearRequest
            {
                runId = key,
                clearedStageIndex = 0,
                claimReward = true,
            }
        );
    }
}
