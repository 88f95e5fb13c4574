using System.Diagnostics;
using Engine;

/// <summary>
/// A bot fights through whole runs at full speed. Each ends with the last foe, with the hero, or when nothing more
/// happens.
/// </summary>
sealed class Runs(int runs, int seed)
{
    const double LongestSeconds = 300;
    const int Heroes = 5;

    readonly List<double> _milliseconds = [],
        _bytes = [];
    int _cleared,
        _deaths,
        _stuck,
        _kills,
        _exceptions;
    double _seconds;

    [Trial("--runs", "lets a bot play them")]
    public static int Play(int runs = 10, int seed = 1) => new Runs(runs, seed).Try();

    int Try()
    {
        for (int run = 0; run < runs; run++)
            PlayRun(run);
        _milliseconds.Sort();
        _bytes.Sort();
        Trials.Tell(
            new
            {
                runs,
                seed,
                cleared = _cleared,
                deaths = _deaths,
                stuck = _stuck,
                kills = _kills,
                exceptions = _exceptions,
                playedSeconds = Math.Round(_seconds),
                stepMilliseconds = new
                {
                    median = Sorted.At(_milliseconds, 0.5),
                    of99In100 = Sorted.At(_milliseconds, 0.99),
                    most = Sorted.At(_milliseconds, 1),
                },
                stepBytes = new
                {
                    median = Sorted.At(_bytes, 0.5),
                    of99In100 = Sorted.At(_bytes, 0.99),
                    average = _bytes.Count == 0 ? 0 : Math.Round(_bytes.Average()),
                },
            }
        );
        return _exceptions + _stuck == 0 ? 0 : 1;
    }

    void PlayRun(int run)
    {
        var driver = GameDriver.Start("playground", seed: seed + run);
        try
        {
            // Each hero has its turn.
            for (int hero = run % Heroes; hero > 0; hero--)
                driver.Press(Key.H);
            var bot = new Bot(driver, new Random(seed + run));
            bot.Step();
            int foes = bot.Foes;
            // At 0 the hero is asked whether to rise again, which this bot never does.
            while (
                bot.Foes > 0
                && GameManager.Instance.ActivePlayer is { IsDie: false, CurrentHp: > 0 }
                && driver.Game.Clock.RealTime < LongestSeconds
            )
            {
                long before = GC.GetAllocatedBytesForCurrentThread(),
                    start = Stopwatch.GetTimestamp();
                driver.Step();
                _milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                _bytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
                bot.Step();
            }
            _kills += foes - bot.Foes;
            if (bot.Foes == 0)
                _cleared++;
            else if (driver.Game.Clock.RealTime >= LongestSeconds)
            {
                _stuck++;
                Console.Error.WriteLine(
                    $"run {run}: the hero on {GameManager.Instance.ActivePlayer?.ThisGrid} never got {bot.Left}"
                );
            }
            else
                _deaths++;
        }
        catch (Exception problem)
        {
            _exceptions++;
            Console.Error.WriteLine($"run {run}: {problem}");
        }
        _seconds += driver.Game.Clock.RealTime;
        _exceptions += driver.Log.Errors.Count;
        foreach (string error in driver.Log.Errors)
            Console.Error.WriteLine($"run {run}: {error}");
        driver.Log.Errors.Clear();
        driver.Dispose();
    }
}
