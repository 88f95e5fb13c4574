using System.Diagnostics;
using System.Runtime.InteropServices;
using Server;

/// <summary>
/// Two servers share one PostgreSQL, and one of them is stopped while it changes accounts, to go on later. Players who
/// ask the other one may have to wait 5 s at most.
/// </summary>
sealed class ServerFreezes(int times)
{
    const int Players = 16,
        SigStop = 19,
        SigContinue = 18,
        HeldMilliseconds = 1000,
        LongestMilliseconds = 5000;

    readonly int[] _keys = new int[Players];
    Host _frozen,
        _other;
    int _wrong,
        _refused,
        _dawdled;

    [Trial("--freezes", "stops one of two servers in the middle of changes, and measures how long players wait")]
    public static Task<int> Run(int times = 1) => new ServerFreezes(times).Try();

    async Task<int> Try()
    {
        if (OwnPostgres.Programs is null)
            return Trials.Untried;
        using var postgres = new OwnPostgres();
        using Host frozen = _frozen = await Host.Start("", postgres);
        using Host other = _other = await Host.Start("", postgres);
        var waits = new List<double>();
        for (int freeze = 0; freeze < times; freeze++)
        {
            using var ends = new CancellationTokenSource();
            // Their only purpose is that the server is stopped in the middle of a change.
            Task busy = Task.WhenAll(
                Enumerable.Range(0, Players).Select(player => Task.Run(() => KeepBusy(player, ends.Token)))
            );
            int before = Volatile.Read(ref _dawdled);
            while (Volatile.Read(ref _dawdled) < before + Players)
                await Task.Delay(10 + freeze);
            _ = kill(_frozen.Id, SigStop);
            waits.AddRange(
                await Task.WhenAll(
                    Enumerable.Range(0, Players).Select(player => Task.Run(() => Ask(player, isCalm: false)))
                )
            );
            await ends.CancelAsync();
            _ = kill(_frozen.Id, SigContinue);
            await busy;
            // A change that the stopped server was about to write must not come now.
            await Task.WhenAll(
                Enumerable.Range(0, Players).Select(player => Task.Run(() => Ask(player, isCalm: true)))
            );
        }
        waits.Sort();
        int held = waits.Count(static wait => wait > HeldMilliseconds);
        Trials.Tell(
            new
            {
                freezes = times,
                held,
                refused = _refused,
                wrong = _wrong,
                milliseconds = new { median = Sorted.At(waits, 0.5), longest = Sorted.At(waits, 1) },
            }
        );
        return held > 0 && _wrong + _refused == 0 && waits[^1] <= LongestMilliseconds ? 0 : 1;
    }

    async Task KeepBusy(int number, CancellationToken ends)
    {
        using var http = new HttpClient { BaseAddress = _frozen.Address };
        TestPlayer player = await TestPlayer.SignIn(http, number + 1);
        for (; !ends.IsCancellationRequested; Interlocked.Increment(ref _dawdled))
            await Earn(player, number, isCalm: false, "testDawdle");
    }

    async Task<double> Ask(int number, bool isCalm)
    {
        using var http = new HttpClient { BaseAddress = _other.Address };
        TestPlayer player = await TestPlayer.SignIn(http, number + 1);
        long asked = Stopwatch.GetTimestamp();
        if (!await Earn(player, number, isCalm))
            Interlocked.Increment(ref _refused);
        return Stopwatch.GetElapsedTime(asked).TotalMilliseconds;
    }

    /// <summary>Earns a coin. Each key counts once, however often and at whichever server it is used.</summary>
    async Task<bool> Earn(TestPlayer player, int number, bool isCalm, string function = "testEarn")
    {
        string key = $"{Interlocked.Increment(ref _keys[number])}";
        for (int attempt = 0; ; attempt++)
            try
            {
                TestEarnResponse answer = await player.Ask<TestEarnResponse>(
                    function,
                    new TestEarnRequest { idempotencyKey = key, coins = 1 }
                );
                if (isCalm && answer.coins != _keys[number])
                    Interlocked.Increment(ref _wrong);
                return attempt == 0;
            }
            catch (InvalidOperationException) when (attempt < 5) { }
    }

    /// <summary>Is slow on purpose, so that a server is nearly always in the middle of it when it is stopped.</summary>
    [Function("testDawdle")]
    static TestEarnResponse Dawdle(Account account, TestEarnRequest asked)
    {
        Thread.Sleep(50);
        return new() { ok = true, coins = account.Get<TestPurse>().coins += asked.coins };
    }

    [DllImport("libc")]
    static extern int kill(int process, int signal);
}
