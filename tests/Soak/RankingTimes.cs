/*
 * Measures a server and a game one after the other. AnswerOfFullBoard fills a database in a
 * temporary folder, starts a server on it and times its answers over HTTP; that server is gone
 * before the game starts. Measure then opens the rankings and the news in one game, and takes the
 * longest step of each opening and the bytes a second while the screen stays open. It prints one
 * line of JSON and returns 0 when the figures are within their limits, otherwise 1.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;
using Microsoft.Data.Sqlite;
using Server;

/// <summary>
/// What rankings and news cost: an answer of a full board, the longest step while a screen first opens, and what a
/// second leaves behind at rest.
/// </summary>
static class RankingTimes
{
    const int Players = 10_000,
        Reads = 300;

    [Trial(
        "--ranking-times",
        "measures how quickly a board of 10,000 players answers, and how long rankings and news keep the game "
            + "waiting when they first open"
    )]
    public static async Task<int> Measure()
    {
        double answer = await AnswerOfFullBoard();
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        var shown = new ShownGame(driver);
        PopupCanvasManager hub = driver.Find<PopupCanvasManager>();
        shown.VisitGate();
        double rankings = shown.Run(2, hub.OpenRankingPopup);
        long rankingBytes = shown.BytesASecond();
        Popups.Get<LeaderboardPopupUI>().Close();
        // The steps after closing run with their time thrown away, so that they don't count
        // towards the opening of the news.
        shown.Run();
        double news = shown.Run(2, hub.OpenNoticePopup);
        long newsBytes = shown.BytesASecond();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    answerMilliseconds = Math.Round(answer, 2),
                    rankingsMilliseconds = rankings,
                    newsMilliseconds = news,
                    rankingBytesASecond = rankingBytes,
                    newsBytesASecond = newsBytes,
                }
            )
        );
        return answer < 5 && Math.Max(rankings, news) < 30 && rankingBytes + newsBytes == 0 ? 0 : 1;
    }

    /// <summary>With the way there and back.</summary>
    static async Task<double> AnswerOfFullBoard()
    {
        string folder = Directory.CreateTempSubdirectory("soak-ranking-").FullName,
            file = Path.Combine(folder, "accounts.db");
        var settings = new ServerSettings { File = file, Content = ServerContent.Read() };
        // Started and stopped at once: this makes the database with its tables, without which the
        // insert below would find no scores.
        await using (GameServer server = await GameServer.Start(settings)) { }
        // Without pooling the file is let go when the connection closes, before the server opens
        // it again and the folder is deleted.
        await using (var database = new SqliteConnection($"Data Source={file};Pooling=False"))
        {
            database.Open();
            using SqliteCommand fill = database.CreateCommand();
            // 7919 and 20000 share no factor, so 10,000 players get 10,000 different scores
            // between 100 and 20099, in mixed order: player 1 has 8019, player 2 has 15938 and
            // player 3 has 3857.
            fill.CommandText =
                "with recursive n(i) as (select 1 union all select i + 1 from n where i < @players) insert into "
                + "scores select 'combat_power', 'player ' || i, 100 + i * 7919 % 20000, 0, i, '1,234' || char(10) "
                + "|| 'character_Mage_0' || char(10) || 'default' || char(10) || 'Player_' || i from n";
            fill.Parameters.AddWithValue("@players", Players);
            fill.ExecuteNonQuery();
        }
        List<double> milliseconds = [];
        await using (GameServer server = await GameServer.Start(settings))
        {
            using var http = new HttpClient { BaseAddress = server.Address };
            TestPlayer player = await TestPlayer.SignIn(http);
            // 340 lies near the bottom of those scores, yet with enough players below it to fill
            // the lower half of the answer.
            await player.Ask<LeaderboardSubmitResponse>(
                "gameLeaderboardSubmit",
                new LeaderboardSubmitRequest { category = "combat_power", scorePrimary = 340 }
            );
            for (int read = 0; read < Reads; read++)
            {
                long start = Stopwatch.GetTimestamp();
                LeaderboardGetResponse told = await player.Ask<LeaderboardGetResponse>(
                    "gameLeaderboardGet",
                    new LeaderboardGetRequest { category = "combat_power", contextRadius = 50 }
                );
                milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                // 50 above him, 50 below and himself make 101. A shorter answer or a place in the
                // upper half would mean that something else was timed, so the run stops.
                if (told.contextEntries.Count != 101 || told.myRank < Players / 2)
                    throw new InvalidOperationException(
                        $"Place {told.myRank} of {Players}, with {told.contextEntries.Count} around him."
                    );
            }
        }
        Directory.Delete(folder, recursive: true);
        milliseconds.Sort();
        return Kills.At(milliseconds, 0.5);
    }
}
