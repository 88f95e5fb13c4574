/*
 * Starts servers pinned to processor cores of their own, lets 64 players earn coins through them
 * at once, and prints how many changes a second came through and how long they took. Try starts
 * the hosts and then sets _start, from which Play, Trouble and IsOver reckon the warm-up and the
 * end. The Play tasks time their own requests and put the results into the shared _waits, which is
 * sorted once all tasks are done. In the hostile case Trouble loads the first server meanwhile,
 * and its own requests aren't timed.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

/// <summary>
/// Measures servers with one processor core each, as if they were machines of their own, while many players change
/// their accounts without pause. Start it with taskset, so that everything else stays off those cores.
/// </summary>
sealed class HostLoad(int hosts, bool hostile)
{
    /// <summary>
    /// The tasks go on for 14 + 8 = 22 s, and requests sent in the first 14 s don't count.
    /// </summary>
    const int Players = 64,
        AtOnce = 32,
        WarmUpSeconds = 14,
        Seconds = 8;

    readonly ConcurrentBag<double> _waits = [];
    /// <summary>
    /// Set after the last server has started, so that starting them doesn't use up the warm-up.
    /// </summary>
    long _start;

    /// <param name="hosts">How many servers share one PostgreSQL; 0 is one server with a file.</param>
    /// <param name="hostile">Whether one more player keeps sending the most expensive requests.</param>
    [Trial(
        "--host-load",
        "lets many players change their accounts without pause on that many servers with a core each and one "
            + "PostgreSQL; 0 is one server with a file"
    )]
    public static Task<int> Run(int hosts = 0, bool hostile = false) => new HostLoad(hosts, hostile).Try();

    bool IsOver => Stopwatch.GetElapsedTime(_start).TotalSeconds >= WarmUpSeconds + Seconds;

    async Task<int> Try()
    {
        string folder = Directory.CreateTempSubdirectory("soak-hosts-").FullName;
        using (OwnPostgres? postgres = hosts > 0 ? new() : null)
        {
            var servers = new List<Host>();
            // With 0 hosts one server still starts, on core 0 and without PostgreSQL. Otherwise
            // the servers take the cores from 0 to hosts - 1, so the machine needs that many.
            for (int core = 0; core < Math.Max(hosts, 1); core++)
                servers.Add(await Host.Start(Path.Combine(folder, "accounts.db"), postgres, core));
            _start = Stopwatch.GetTimestamp();
            Task trouble = Task.WhenAll(
                Enumerable.Range(0, hostile ? AtOnce : 0).Select(number => Task.Run(() => Trouble(servers[0], number)))
            );
            await Task.WhenAll(
                Enumerable
                    .Range(1, Players)
                    .Select(number => Task.Run(() => Play(servers[number % servers.Count], number)))
            );
            // Disposing a host kills its process, so the hostile tasks must have ended before, or
            // their last requests would fail.
            await trouble;
            foreach (Host server in servers)
                server.Dispose();
        }
        Directory.Delete(folder, recursive: true);
        List<double> all = [.. _waits.Order()];
        // The division is between integers: 4007 changes in 8 s are told as 500.
        Trials.Tell(
            new
            {
                hosts,
                changesASecond = all.Count / Seconds,
                milliseconds = new
                {
                    median = Sorted.At(all, 0.5),
                    of99In100 = Sorted.At(all, 0.99),
                    longest = Sorted.At(all, 1),
                },
            }
        );
        return 0;
    }

    async Task Play(Host host, int number)
    {
        using var http = new HttpClient { BaseAddress = host.Address };
        TestPlayer player = await TestPlayer.SignIn(http, number);
        for (int key = 0; !IsOver; key++)
        {
            long asked = Stopwatch.GetTimestamp();
            await player.Earn(1, $"{key}");
            // The time of sending decides, so a request sent just before the end counts even if
            // its answer comes after it.
            if (Stopwatch.GetElapsedTime(_start, asked).TotalSeconds >= WarmUpSeconds)
                _waits.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
        }
    }

    async Task Trouble(Host host, int number)
    {
        using var http = new HttpClient { BaseAddress = host.Address };
        // All these tasks share account 65, which no measured player uses, so they also compete
        // with each other for it.
        TestPlayer guest = await TestPlayer.SignIn(http, Players + 1);
        // A few packed bytes that unpack to megabytes, and lists as long as a request may be.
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
        // Of the 32 tasks the 16 even ones send the packed copy and the 16 odd ones the list of
        // 5000 items.
        for (int tries = 0; !IsOver; tries++)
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
