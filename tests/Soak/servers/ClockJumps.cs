using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;

/// <summary>
/// Lets the clock jump by a day, a month or a year and back, also in the middle of a run. Each cleared stage must count
/// in the end, and satiety must grow by exactly the time that has passed.
/// </summary>
sealed class ClockJumps(GameServer server, FakeTimeProvider clock, Economy rules, Random chance)
{
    /// <summary>How often a game repeats a request before it gives up. It waits longer each time.</summary>
    const int Tries = 10,
        LongestPauseSeconds = 60;

    const int LastStage = 49;

    static readonly DateTimeOffset _begin = new(2026, 1, 1, 15, 0, 0, TimeSpan.Zero);
    static readonly IReadOnlyList<int> _daysOff = [0, 0, 0, 1, -1, 30, -30, 365, -365];

    readonly HttpClient _http = server.Host.GetTestClient();
    readonly Findings _wrong = new();
    TimeSpan _played;
    int _jumps,
        _runs,
        _clears,
        _falls,
        _days,
        _satiety;

    [Trial(
        "--clock-jumps",
        "plays days with a clock that jumps by a day, a month or a year and back, and looks at each clear and at "
            + "the satiety"
    )]
    public static async Task<int> Run(int days = 1, int seed = 1)
    {
        Content content = ServerContent.Read();
        Economy rules = content.Get<Economy>(Economy.ResourceName);
        // New players can store more satiety for a while. That would end with each jump.
        rules.stamina.mostWithFullness = rules.stamina.most;
        var clock = new FakeTimeProvider(_begin);
        await using GameServer server = await GameServer.Start(
            new() { Clock = clock, Content = content },
            static host => host.UseTestServer()
        );
        var play = new ClockJumps(server, clock, rules, new Random(seed));
        while (play._played < TimeSpan.FromDays(days))
            await play.Go();
        play._wrong.Expect(play._clears > 0, "no stage was ever cleared");
        return play._wrong.Tell(
            new
            {
                days,
                seed,
                jumps = play._jumps,
                runs = play._runs,
                clears = play._clears,
                falls = play._falls,
            }
        );
    }

    async Task Go()
    {
        int satiety = await Look();
        if (satiety < rules.stamina.runCost)
        {
            await Wait(chance.Next(60, 7200));
            return;
        }
        string run = $"run {++_runs}";
        int stage = Math.Min(_clears, LastStage);
        await SetOut(run, stage);
        await Wait(chance.Next(30, 600));
        if (chance.Next(5) == 0)
            await Fall(run);
        else
            await Clear(run, stage);
    }

    async Task SetOut(string run, int stage)
    {
        WalletSatietyResponse paid = await Ask<WalletSatietyResponse>(
            "gameWalletSpendSatiety",
            new WalletSpendSatietyRequest
            {
                amount = rules.stamina.runCost,
                normalStageIndex = stage,
                clientRunId = run,
                idempotencyKey = run,
            }
        );
        _wrong.Expect(paid.ok, $"{run} was refused: {paid.error}");
        _satiety = paid.satiety;
    }

    async Task Fall(string run)
    {
        await Ask<RunRecordDeathV3Response>(
            "gameRunRecordDeath",
            new RunRecordDeathV3Request
            {
                runId = run,
                idempotencyKey = run,
                claimReward = true,
                clearedFloors = 1,
            }
        );
        _falls++;
    }

    /// <summary>Reports the victory until the server accepts it, as a game does.</summary>
    async Task Clear(string run, int stage)
    {
        string error = "";
        for (int tries = 0; tries < Tries; tries++)
        {
            RunConfirmClearResponse clear = await Ask<RunConfirmClearResponse>(
                "gameRunConfirmClear",
                new RunConfirmClearRequest
                {
                    runId = run,
                    clearedStageIndex = stage,
                    claimReward = true,
                }
            );
            if (clear.ok)
            {
                _clears++;
                return;
            }
            error = clear.error;
            await Wait(Math.Min(1 << tries, LongestPauseSeconds));
        }
        _wrong.Add($"The clear of {run} was lost: {error}");
    }

    /// <summary>Lets time pass. One time in four the clock jumps afterwards.</summary>
    async Task Wait(int seconds)
    {
        _played += TimeSpan.FromSeconds(seconds);
        await Pass(TimeSpan.FromSeconds(seconds));
        if (chance.Next(4) != 0)
            return;
        int days = _daysOff[chance.Next(_daysOff.Count)];
        if (days == _days)
            return;
        await Pass(TimeSpan.FromDays(days - _days));
        _days = days;
        _jumps++;
    }

    async Task Pass(TimeSpan time)
    {
        clock.AdjustTime(clock.GetUtcNow() + time);
        // The server doesn't say how far the next point has grown, so one more may have come.
        int grown = Math.Max(0, (int)(time.TotalSeconds / rules.stamina.secondsForOne)),
            before = _satiety;
        int satiety = await Look(),
            least = Math.Min(rules.stamina.most, before + grown),
            most = Math.Min(rules.stamina.most, before + grown + (time > TimeSpan.Zero ? 1 : 0));
        if (satiety < Math.Max(before, least) || satiety > Math.Max(before, most))
            _wrong.Add($"Of {before} satiety there are {satiety} after {time}, not {least} to {most}");
    }

    async Task<int> Look() => _satiety = (await Ask<WalletSatietyResponse>("walletGetSatiety")).satiety;

    /// <summary>Signs in first, because no session survives a jump of the clock.</summary>
    async Task<T> Ask<T>(string function, object? asked = null)
        where T : class => await (await TestPlayer.SignIn(_http)).Ask<T>(function, asked);
}
