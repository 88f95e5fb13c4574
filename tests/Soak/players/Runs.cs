/*
 * Plays a series of seeded fights and reports how they ended, what each step cost in time and
 * memory, and which errors came up. Play creates one object, whose Try calls PlayRun for each run.
 * The runs share its lists and counters, which Try sums up once all are over. Each run has its own
 * driver, so a run that throws is recorded and the next one still starts.
 */
using System.Diagnostics;
using Engine;

/// <summary>
/// A bot fights in the playground at full speed. A run ends with the last foe, with the hero, or when it takes too
/// long.
/// </summary>
sealed class Runs(int runs, int seed)
{
    /// <summary>
    /// Compared with the game's own clock, not with the Stopwatch that times the steps.
    /// </summary>
    const double LongestSeconds = 300;

    readonly List<double> _milliseconds = [],
        _bytes = [];
    readonly Findings _stuck = new(),
        _exceptions = new();
    int _cleared,
        _deaths,
        _kills;
    double _seconds;

    [Trial("--runs", "lets a bot fight through whole runs")]
    public static int Play(int runs = 26, int seed = 1) => new Runs(runs, seed).Try();

    int Try()
    {
        for (int run = 0; run < runs; run++)
            PlayRun(run);
        // The steps were added in order of play; the Sorted helpers need them by size.
        _milliseconds.Sort();
        _bytes.Sort();
        Trials.Tell(
            new
            {
                runs,
                seed,
                cleared = _cleared,
                deaths = _deaths,
                stuck = _stuck.Count,
                kills = _kills,
                exceptions = _exceptions.Count,
                playedSeconds = Math.Round(_seconds),
                stepMilliseconds = Sorted.Summary(_milliseconds),
                stepBytes = new
                {
                    median = Sorted.At(_bytes, 0.5),
                    of99In100 = Sorted.At(_bytes, 0.99),
                    average = _bytes.Count == 0 ? 0 : Math.Round(_bytes.Average()),
                },
            }
        );
        // Only exceptions, logged errors and stuck runs make the trial fail. A hero's death is an
        // ordinary result.
        return _exceptions.Count + _stuck.Count == 0 ? 0 : 1;
    }

    void PlayRun(int run)
    {
        var driver = GameDriver.Start("playground", seed: seed + run);
        try
        {
            // Each hero has its turn.
            for (int hero = run % driver.Find<PlaygroundHeroes>().heroes.Length; hero > 0; hero--)
                driver.Press(Key.H);
            // Bot and visitor have separate generators, so the answers of one don't shift the
            // random choices of the other.
            var bot = new Bot(driver, new Random(seed + run));
            var answers = new Visitor(driver, new Random(seed + run));
            bot.Step();
            int foes = bot.Foes;
            // Without health the game asks whether the hero should rise, which this bot never answers.
            while (
                bot.Foes > 0
                && GameManager.Instance.ActivePlayer is { IsDie: false, CurrentHp: > 0 }
                && driver.Game.Clock.RealTime < LongestSeconds
            )
            {
                // Only the game's step lies between the two readings. The bot's own thinking isn't
                // measured, and only allocations of this thread count.
                long before = GC.GetAllocatedBytesForCurrentThread(),
                    start = Stopwatch.GetTimestamp();
                driver.Step();
                _milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                _bytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
                // A blow too many beside the altar has won a blessing.
                if (UIManager.Instance.CurrentOpenPopup is BlessBingoPopup)
                    answers.Answer();
                else
                    bot.Step();
            }
            _kills += foes - bot.Foes;
            // The order decides: a run whose last foe falls just as time runs out is cleared, not
            // stuck. What remains counts as a death.
            if (bot.Foes == 0)
                _cleared++;
            else if (driver.Game.Clock.RealTime >= LongestSeconds)
                _stuck.Add(
                    $"run {run}: the hero on {GameManager.Instance.ActivePlayer?.ThisGrid} never got {bot.FoesLeft}"
                );
            else
                _deaths++;
        }
        catch (Exception problem)
        {
            _exceptions.Add($"run {run}: {problem}");
        }
        // Reached after an exception too, so broken runs add their time. Logged errors must be
        // taken before the driver is disposed of.
        _seconds += driver.Game.Clock.RealTime;
        _exceptions.TakeErrors(driver, $"run {run}");
        driver.Dispose();
    }
}
