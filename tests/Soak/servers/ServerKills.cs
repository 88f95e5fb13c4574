using System.Net.Sockets;

/// <summary>
/// Kills a server at random moments while players change their accounts. Each of them repeats a request with the same
/// key until it is answered, and the answer counts his changes, so the next one shows whether any was lost or made
/// twice. With PostgreSQL there are two servers, one of which goes on, and now and then the database itself is killed.
/// </summary>
sealed class ServerKills(int times, bool postgres)
{
    const int Players = 8;

    readonly Random _chance = new(18);
    readonly int[] _answered = new int[Players];
    int _databaseKills,
        _wrong,
        _repeated,
        _unsure;

    [Trial(
        "--server-kills",
        "kills a server while it is being asked, and checks that everything it had answered is kept; with "
            + "--postgres one of two servers, and at times their database"
    )]
    public static Task<int> Run(int times = 10, bool postgres = false) => new ServerKills(times, postgres).Try();

    async Task<int> Try()
    {
        if (postgres && OwnPostgres.Programs is null)
            return Trials.Untried;
        string folder = Directory.CreateTempSubdirectory("soak-server-").FullName,
            file = Path.Combine(folder, "accounts.db");
        using OwnPostgres? database = postgres ? new() : null;
        using Host? other = postgres ? await Host.Start(file, database) : null;
        // The last server isn't killed before all players have their answers.
        for (int kill = 0; kill <= times; kill++)
        {
            using Host server = await Host.Start(file, database);
            await PlayAndKill(server, other, kill % 10 == 5 ? database : null, isLast: kill == times);
        }
        int setAside = Directory.GetFiles(folder, "*.broken-*").Length;
        Directory.Delete(folder, recursive: true);
        Trials.Tell(
            new
            {
                kills = times,
                databaseKills = _databaseKills,
                answeredChanges = _answered.Sum(),
                askedAgain = _repeated,
                unsure = _unsure,
                wrong = _wrong,
                setAside,
            }
        );
        return _wrong + setAside == 0 && _answered.All(changes => changes > 0) ? 0 : 1;
    }

    /// <param name="killed">A database that is killed before the server, if any.</param>
    async Task PlayAndKill(Host server, Host? other, OwnPostgres? killed, bool isLast)
    {
        using var ends = new CancellationTokenSource();
        Task playing = Task.WhenAll(
            Enumerable
                .Range(0, Players)
                .Select(player => Task.Run(() => Play(player % 2 == 0 ? server : other ?? server, player, ends.Token)))
        );
        await Task.Delay(_chance.Next(20, 400));
        if (killed is not null)
        {
            killed.KillAndRestart();
            _databaseKills++;
            await Task.Delay(200);
        }
        if (isLast)
            await End();
        server.Kill();
        await End();

        async Task End()
        {
            await ends.CancelAsync();
            await playing;
        }
    }

    async Task Play(Host host, int number, CancellationToken ends)
    {
        using var http = new HttpClient { BaseAddress = host.Address };
        try
        {
            TestPlayer player = await TestPlayer.SignIn(http, number + 1);
            do
            {
                int next = _answered[number] + 1;
                TestEarnResponse answer;
                try
                {
                    answer = await player.Earn(1, $"{next}");
                }
                catch (InvalidOperationException) when (postgres)
                {
                    // The connection to the database broke. The same key will show whether the change counted.
                    Interlocked.Increment(ref _unsure);
                    continue;
                }
                if (answer.coins != next)
                    Interlocked.Increment(ref _wrong);
                if (answer.idempotent)
                    Interlocked.Increment(ref _repeated);
                _answered[number] = next;
            } while (!ends.IsCancellationRequested);
        }
        catch (Exception killed) when (killed is HttpRequestException or IOException or SocketException) { }
    }
}
