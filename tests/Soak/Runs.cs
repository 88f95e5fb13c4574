using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// A bot fights through whole runs at full speed. Each ends with the last foe, with the hero, or when nothing more
/// happens.
/// </summary>
static class Runs
{
    const double LongestSeconds = 300;
    const int Heroes = 5;

    [Trial("--runs", "lets a bot play them")]
    public static int Play(int runs = 10, int seed = 1)
    {
        var milliseconds = new List<double>();
        var bytes = new List<double>();
        int cleared = 0,
            deaths = 0,
            stuck = 0,
            kills = 0,
            exceptions = 0;
        double seconds = 0;
        for (int run = 0; run < runs; run++)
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
                    milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                    bytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
                    bot.Step();
                }
                kills += foes - bot.Foes;
                if (bot.Foes == 0)
                    cleared++;
                else if (driver.Game.Clock.RealTime >= LongestSeconds)
                {
                    stuck++;
                    Console.Error.WriteLine(
                        $"run {run}: the hero on {GameManager.Instance.ActivePlayer?.ThisGrid} never got {bot.Left}"
                    );
                }
                else
                    deaths++;
            }
            catch (Exception problem)
            {
                exceptions++;
                Console.Error.WriteLine($"run {run}: {problem}");
            }
            seconds += driver.Game.Clock.RealTime;
            exceptions += driver.Log.Errors.Count;
            foreach (string error in driver.Log.Errors)
                Console.Error.WriteLine($"run {run}: {error}");
            driver.Log.Errors.Clear();
            driver.Dispose();
        }
        milliseconds.Sort();
        bytes.Sort();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    runs,
                    seed,
                    cleared,
                    deaths,
                    stuck,
                    kills,
                    exceptions,
                    playedSeconds = Math.Round(seconds),
                    stepMilliseconds = new
                    {
                        median = Kills.At(milliseconds, 0.5),
                        of99In100 = Kills.At(milliseconds, 0.99),
                        most = Kills.At(milliseconds, 1),
                    },
                    stepBytes = new
                    {
                        median = Kills.At(bytes, 0.5),
                        of99In100 = Kills.At(bytes, 0.99),
                        average = bytes.Count == 0 ? 0 : Math.Round(bytes.Average()),
                    },
                }
            )
        );
        return exceptions + stuck == 0 ? 0 : 1;
    }
}
