/*
 * Measures how long accounts take to change under constant load. Run starts the hosts one after
 * another, takes one start time for all, and lets 64 Play loops ask until 22 seconds have passed
 * since then. Only the waits of requests asked after the first 14 seconds go into the shared bag,
 * from which rate, median and longest wait are printed. With hostile set, 32 Trouble loops press
 * on the first host meanwhile, and the hosts are stopped only when both groups have ended.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;
using System.Text.Json;

/// <summary>
/// Players who change their accounts without pause on hosts that have one core of this machine each, as if they were
/// machines of their own. Start it by taskset, so that all the rest keeps off those cores.
/// </summary>
static class HostLoad
{
    /// <summary>
    /// Sign-in falls into the warm-up as well, because the clock starts before the players do.
    /// AtOnce counts the hostile loops, not the players.
    /// </summary>
    const int Players = 64,
        AtOnce = 32,
        WarmUpSeconds = 14,
        Seconds = 8;

    /// <param name="hosts">Before one PostgreSQL; 0 for one with a file.</param>
    [Trial(
        "--host-load",
        "lets 64 players change their accounts without pause on hosts with a core each before one PostgreSQL; 0 is "
            + "one with a file"
    )]
    /// <param name="hostile">One more guest asks without end for whatever takes longest.</param>
    public static async Task<int> Run(int hosts = 0, bool hostile = false)
    {
        string folder = Directory.CreateTempSubdirectory("soak-hosts-").FullName;
        var waits = new ConcurrentBag<double>();
        // With 0 hosts this stays null, which using allows, and a single host starts on core 0.
        // Otherwise all hosts share this one database, which goes only after they have been
        // disposed of.
        using (OwnPostgres? postgres = hosts > 0 ? new() : null)
        {
            var servers = new List<Host>();
            for (int core = 0; core < Math.Max(hosts, 1); core++)
                servers.Add(await Host.Start(Path.Combine(folder, "accounts.db"), postgres, core));
            long start = Stopwatch.GetTimestamp();
            // Without hostile the range is empty, so this task is complete from the start and
            // awaiting it costs nothing.
            Task trouble = Task.WhenAll(
                Enumerable
                    .Range(0, hostile ? AtOnce : 0)
                    .Select(number => Task.Run(() => Trouble(servers[0], number, start)))
            );
            // Players go round the hosts by remainder: of three hosts, player 3 gets the first and
            // player 4 the second.
            await Task.WhenAll(
                Enumerable
                    .Range(1, Players)
                    .Select(number => Task.Run(() => Play(servers[number % servers.Count], number, start)))
            );
            await trouble;
            foreach (Host server in servers)
                server.Dispose();
        }
        Directory.Delete(folder, recursive: true);
        // Sorted upwards, since the shares below are looked up by place.
        List<double> all = [.. waits.Order()];
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    hosts,
                    changesASecond = all.Count / Seconds,
                    milliseconds = new
                    {
                        median = Kills.At(all, 0.5),
                        of99In100 = Kills.At(all, 0.99),
                        longest = Kills.At(all, 1),
                    },
                }
            )
        );
        return 0;

        async Task Play(Host host, int number, long start)
        {
            using var http = new HttpClient { BaseAddress = host.Address };
            TestPlayer player = await TestPlayer.SignIn(http, number);
            // The key grows with each request, so none of a player's changes repeats an earlier
            // one.
            for (int key = 0; Stopwatch.GetElapsedTime(start).TotalSeconds < WarmUpSeconds + Seconds; key++)
            {
                long asked = Stopwatch.GetTimestamp();
                await player.Ask<TestEarnResponse>(
                    "testEarn",
                    new TestEarnRequest { idempotencyKey = $"{key}", coins = 1 }
                );
                // What counts is when it was asked: a request from second 13.9 is left out even if
                // answered at 14.2, and one from 21.9 is kept though its answer comes after 22.
                if (Stopwatch.GetElapsedTime(start, asked).TotalSeconds >= WarmUpSeconds)
                    waits.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
            }
        }

        async Task Trouble(Host host, int number, long start)
        {
            using var http = new HttpClient { BaseAddress = host.Address };
            // All 32 loops sign in with the same number, 65, which no player has.
            TestPlayer guest = await TestPlayer.SignIn(http, Players + 1);
            // A few bytes that stand for millions, and lists as long as a request may be.
            string longest = PackedText.Pack(Encoding.ASCII.GetBytes("{" + new string(' ', (2 << 20) - 1)));
            string grants = TestPlayer.Json.Write(
                new InventoryGrantRequest
                {
                    grants =
                    [
                        .. Enumerable
                            .Range(0, 5000)
                            .Select(static item => new InventoryEntry { itemId = $"invented_{item}", count = 1 }),
                    ],
                }
            );
            // Even loops send a copy of 2,097,152 bytes before packing, under a mark whose number
            // rises each time; odd ones send the same 5,000 grants again and again.
            for (int tries = 0; Stopwatch.GetElapsedTime(start).TotalSeconds < WarmUpSeconds + Seconds; tries++)
                if (number % 2 == 0)
                    await guest.Send(
                        "savePutCopy",
                        TestPlayer.Json.Write(
                            new SavePutCopyRequest
                            {
                                mark = new()
                                {
                                    device = $"{number}",
                                    seen = SaveCopyMark.Any,
                                    number = tries + 1,
                                },
                                packed = longest,
                            }
                        )
                    );
                else
                    await guest.Send("gameInventoryGrantItems", grants);
        }
    }
}
