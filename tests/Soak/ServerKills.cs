using System.Diagnostics;
using System.Net.Sockets;
using System.Text.Json;
using Server;

/// <summary>
/// A server that is killed at random moments while players change things. Each asks again with the same key until he is
/// answered, and the answer counts his changes: one that was lost or done twice shows in the next.
/// </summary>
static class ServerKills
{
    const int Players = 8;

    [Trial("--server-kills", "kills a server that is being asked, and looks for all that it had answered")]
    public static async Task<int> Run(int times)
    {
        string folder = Directory.CreateTempSubdirectory("soak-server-").FullName;
        var chance = new Random(18);
        int[] answered = new int[Players];
        int wrong = 0, repeated = 0;
        // The last server is let live until all have been answered.
        for (int kill = 0; kill <= times; kill++)
        {
            using Process server = Process.Start(new ProcessStartInfo(Environment.ProcessPath ?? "Soak", ["--serve", Path.Combine(folder, "accounts.db")]) { RedirectStandardOutput = true })
                ?? throw new InvalidOperationException("The server could not be started.");
            var address = new Uri(await server.StandardOutput.ReadLineAsync() ?? throw new InvalidOperationException("The server did not start."));
            using var ends = new CancellationTokenSource();
            Task playing = Task.WhenAll(Enumerable.Range(0, Players).Select(player => Task.Run(() => Play(address, player, ends.Token))));
            await Task.Delay(chance.Next(20, 400));
            if (kill == times)
            {
                await ends.CancelAsync();
                await playing;
            }
            server.Kill();
            await server.WaitForExitAsync();
            await playing;
        }
        int setAside = Directory.GetFiles(folder, "*.broken-*").Length;
        Directory.Delete(folder, recursive: true);
        Console.WriteLine(JsonSerializer.Serialize(new { kills = times, answeredChanges = answered.Sum(), askedAgain = repeated, wrong, setAside }));
        return wrong + setAside == 0 && answered.All(changes => changes > 0) ? 0 : 1;

        async Task Play(Uri address, int number, CancellationToken ends)
        {
            using var http = new HttpClient { BaseAddress = address };
            try
            {
                TestPlayer player = await TestPlayer.SignIn(http, number + 1);
                do
                {
                    int next = answered[number] + 1;
                    TestEarnResponse answer = await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { idempotencyKey = $"{next}", coins = 1 });
                    if (answer.coins != next) Interlocked.Increment(ref wrong);
                    if (answer.idempotent) Interlocked.Increment(ref repeated);
                    answered[number] = next;
                }
                while (!ends.IsCancellationRequested);
            }
            catch (Exception killed) when (killed is HttpRequestException or IOException or SocketException) { }
        }
    }

    [Trial("--serve", "is the server that --server-kills kills")]
    public static async Task<int> ServeUntilKilled(string file)
    {
        await using GameServer server = await GameServer.Start(new() { File = file, Functions = [typeof(ServerKills).Assembly] });
        Console.WriteLine(server.Address);
        await Task.Delay(Timeout.Infinite);
        return 0;
    }
}
