using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;
using Server;

/// <summary>Many players who all change something, each as soon as the last answer is there.</summary>
static class ServerLoad
{
    const int Players = 64, WarmUpSeconds = 3, Seconds = 10;

    public static async Task<int> Run()
    {
        string folder = Directory.CreateTempSubdirectory("soak-load-").FullName;
        var waits = new ConcurrentBag<List<double>>();
        await using (GameServer server = await GameServer.Start(new() { File = Path.Combine(folder, "accounts.db"), Functions = [typeof(ServerLoad).Assembly] }))
        {
            long start = Stopwatch.GetTimestamp();
            await Task.WhenAll(Enumerable.Range(1, Players).Select(number => Task.Run(() => Play(server, number, start, waits))));
        }
        Directory.Delete(folder, recursive: true);
        List<double> all = [.. waits.SelectMany(wait => wait).Order()];
        double aSecond = Math.Round(all.Count / (double)Seconds), of99In100 = Kills.At(all, 0.99);
        Console.WriteLine(JsonSerializer.Serialize(new { players = Players, changesASecond = aSecond, milliseconds = new { median = Kills.At(all, 0.5), of99In100, longest = Kills.At(all, 1) } }));
        return aSecond >= 3000 && of99In100 <= 50 ? 0 : 1;
    }

    static async Task Play(GameServer server, int number, long start, ConcurrentBag<List<double>> waits)
    {
        using var http = new HttpClient { BaseAddress = server.Address };
        TestPlayer player = await TestPlayer.SignIn(http, number);
        var mine = new List<double>();
        for (int change = 1; Stopwatch.GetElapsedTime(start).TotalSeconds < WarmUpSeconds + Seconds; change++)
        {
            long sent = Stopwatch.GetTimestamp();
            TestEarnResponse answer = await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { idempotencyKey = $"{change}", coins = 1 });
            if (answer.coins != change) throw new InvalidOperationException($"Change {change} was answered with {answer.coins}.");
            // The first ones pay for compiling.
            if (Stopwatch.GetElapsedTime(start, sent).TotalSeconds >= WarmUpSeconds) mine.Add(Stopwatch.GetElapsedTime(sent).TotalMilliseconds);
        }
        waits.Add(mine);
    }
}
