using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;

/// <summary>Players who change their accounts without pause on hosts that have one core of this machine each, as if they were machines of their own. Start it by taskset, so that all the rest keeps off those cores.</summary>
static class HostLoad
{
    const int Players = 64, WarmUpSeconds = 4, Seconds = 8;

    /// <param name="hosts">Before one PostgreSQL; 0 for one with a file.</param>
    [Trial("--host-load", "lets 64 players change their accounts without pause on hosts with a core each before one PostgreSQL; 0 is one with a file")]
    public static async Task<int> Run(int hosts)
    {
        string folder = Directory.CreateTempSubdirectory("soak-hosts-").FullName;
        var waits = new ConcurrentBag<double>();
        using (OwnPostgres? postgres = hosts > 0 ? new() : null)
        {
            var servers = new List<Host>();
            for (int core = 0; core < Math.Max(hosts, 1); core++)
            {
                servers.Add(await Host.Start(Path.Combine(folder, "accounts.db"), postgres));
                using Process? pin = Process.Start(new ProcessStartInfo("taskset", ["-a", "-p", "-c", $"{core}", $"{servers[core].Id}"]) { RedirectStandardOutput = true });
                pin?.WaitForExit();
            }
            long start = Stopwatch.GetTimestamp();
            await Task.WhenAll(Enumerable.Range(1, Players).Select(number => Task.Run(() => Play(servers[number % servers.Count], number, start))));
            foreach (Host server in servers) server.Dispose();
        }
        Directory.Delete(folder, recursive: true);
        List<double> all = [.. waits.Order()];
        Console.WriteLine(JsonSerializer.Serialize(new { hosts, changesASecond = all.Count / Seconds, milliseconds = new { median = Kills.At(all, 0.5), of99In100 = Kills.At(all, 0.99), longest = Kills.At(all, 1) } }));
        return 0;

        async Task Play(Host host, int number, long start)
        {
            using var http = new HttpClient { BaseAddress = host.Address };
            TestPlayer player = await TestPlayer.SignIn(http, number);
            for (int key = 0; Stopwatch.GetElapsedTime(start).TotalSeconds < WarmUpSeconds + Seconds; key++)
            {
                long asked = Stopwatch.GetTimestamp();
                await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { idempotencyKey = $"{key}", coins = 1 });
                if (Stopwatch.GetElapsedTime(start, asked).TotalSeconds >= WarmUpSeconds) waits.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
            }
        }
    }
}
