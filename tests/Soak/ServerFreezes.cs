using System.Diagnostics;
using System.Runtime.InteropServices;
using Server;

/// <summary>
/// Two hosts before one PostgreSQL, of which one is stopped while it changes accounts, and goes on later. Whoever asks
/// the other may wait 5 s at most.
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

    [Trial("--freezes", "stops one of two hosts in the middle of changes, and measures how long others wait")]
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
            // The answers are of no interest, only that the host is stopped in the middle of changes.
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
            // What the host was about to write when it was stopped must not come now.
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

    /// <summary>Earns a coin. Each key counts once, whichever host is asked and however often.</summary>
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

    /// <summary>Takes its time, so that a host is nearly always in the middle of it when it is stopped.</summary>
    [Function("testDawdle")]
    static TestEarnResponse Dawdle(Account account, TestEarnRequest asked)
    {
        Thread.Sleep(50);
        return new() { ok = true, coins = account.Get<TestPurse>().coins += asked.coins };
    }

    [DllImport("libc")]
    static extern int kill(int process, int signal);
}
