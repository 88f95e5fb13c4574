using System.Collections.Concurrent;
using Blow = BlowLog.Blow;

/// <summary>
/// Tries whether an ordinary hand can leave the blows of all that strikes at heroes: it sees red 0.42 s after that has
/// appeared, and presses a key for 0.09 s.
/// </summary>
static class Hands
{
    /// <summary>Whatever comes sooner after the first red can't be left in time.</summary>
    const double LeastSeconds = 0.55;

    /// <summary>The red may appear up to a step after the wind-up has begun.</summary>
    const double Slack = 0.01;

    /// <summary>Whoever hasn't struck for so long won't strike any more.</summary>
    const double LongestRestSeconds = 15;

    /// <summary>So many blows of an attack tell whether it can be left.</summary>
    const int Enough = 3;

    /// <summary>All that strikes at heroes. Each source lists its duels in a file of its own.</summary>
    static readonly Func<Content, IEnumerable<Duel>>[] _sources =
    [
        FoeDuels.All,
        BossDuels.All,
        TrapDuels.All,
        CurseDuels.All,
    ];

    /// <param name="only">Parts of the names of those that are tried; without it all are.</param>
    /// <param name="blows">How many blows each of them strikes at the hero, in each of the two ways.</param>
    [Trial(
        "--hands",
        "lists how many blows of each foe, boss, trap and curse hit an ordinary hand, standing and while striking"
    )]
    public static int Run(string[]? only = null, int blows = 12, int seed = 1)
    {
        var wrong = new Findings();
        var fights = new ConcurrentBag<Fight>();
        Parallel.ForEach(
            // One after the other, since some take much longer.
            Partitioner.Create(Find(only), EnumerablePartitionerOptions.NoBuffering),
            one =>
            {
                try
                {
                    fights.Add(new(one.Duel.Name, one.Strikes, Try(one.Duel, one.Strikes, blows, seed)));
                }
                catch (Exception problem)
                {
                    lock (wrong)
                        wrong.Add($"{one.Duel.Name}: {problem}");
                }
            }
        );
        int unfair = Show([.. fights]);
        Blow[] standing = [.. fights.Where(fight => !fight.Strikes).SelectMany(fight => fight.Blows)],
            striking = [.. fights.Where(fight => fight.Strikes).SelectMany(fight => fight.Blows)];
        Trials.Tell(
            new
            {
                opponents = fights.Select(fight => fight.Name).Distinct().Count(),
                unfair,
                wrong = wrong.Count,
                standing = new { blows = standing.Length, hits = standing.Count(blow => blow.HasHit) },
                striking = new { blows = striking.Length, hits = striking.Count(blow => blow.HasHit) },
            }
        );
        return unfair + wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Each duel twice: the hero only steps aside, and he strikes until he sees red.</summary>
    static (Duel Duel, bool Strikes)[] Find(string[]? only) =>
        [
            .. new[] { false, true }.SelectMany(strikes =>
                _sources
                    .SelectMany(static source => source(GameDriver.SharedContent))
                    .Where(duel => only is null || only.Any(duel.Name.Contains))
                    .Select(duel => (duel, strikes))
            ),
        ];

    static List<Blow> Try(Duel duel, bool strikes, int blows, int seed)
    {
        using GameDriver driver = duel.Begin(seed);
        Player hero = GameManager.Instance.ActivePlayer
            ?? throw new InvalidOperationException("There is nobody to strike at.");
        FoeDuels.Strengthen(hero);
        // A blow that he blocks would look like one that he has left.
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        var watch = new WarningWatch(driver, hero);
        var log = new BlowLog(driver, watch, hero);
        var hand = new Duelist(driver, watch, isCareful: true) { Strikes = strikes, Rhythm = new Random(seed) };
        int seen = 0;
        for (double last = driver.Game.Clock.Time; seen < blows && driver.Game.Clock.Time < last + LongestRestSeconds; )
        {
            driver.Step();
            watch.Step();
            duel.Step(driver, watch);
            log.Step();
            hand.Step();
            hero.HealthSystem.RestoreFullHealth();
            if (log.Blows.Count > seen)
                (seen, last) = (log.Blows.Count, driver.Game.Clock.Time);
        }
        return log.Blows;
    }

    /// <summary>Writes the table, and returns how many attacks are unfair.</summary>
    static int Show(Fight[] fights)
    {
        int faults = 0;
        const string Columns = "{0,-36}{1,-24}{2,9}{3,10}{4,8}{5,8}  {6}";
        Console.WriteLine("Blows that hit an ordinary hand, of all that were aimed at it:");
        Console.WriteLine(Columns, "", "", "standing", "striking", "warned", "no red", "");
        foreach (var opponent in fights.GroupBy(fight => fight.Name).OrderBy(one => one.Key, StringComparer.Ordinal))
        {
            string name = opponent.Key;
            foreach (
                var attack in opponent
                    .SelectMany(fight => fight.Blows.Select(blow => (fight.Strikes, Blow: blow)))
                    .GroupBy(one => one.Blow.Attack)
                    .OrderBy(one => one.Key, StringComparer.Ordinal)
            )
            {
                Blow[] all = [.. attack.Select(one => one.Blow)],
                    hits = [.. all.Where(blow => blow.HasHit)];
                int without = hits.Count(blow => blow.WarnedSeconds is null);
                double? warned = Warned(hits.Length > 0 ? hits : all);
                string? fault =
                    without > 0 ? "hits without any red"
                    : hits.Length > 0 && warned < LeastSeconds - Slack ? "comes too soon"
                    : all.Length >= Enough && hits.Length == all.Length ? "can't be left"
                    : null;
                Console.WriteLine(
                    Columns,
                    name,
                    attack.Key,
                    Hits(attack.Where(one => !one.Strikes).Select(one => one.Blow)),
                    Hits(attack.Where(one => one.Strikes).Select(one => one.Blow)),
                    $"{warned:0.00}",
                    without > 0 ? without : "",
                    fault
                );
                faults += fault is null ? 0 : 1;
                name = "";
            }
            if (name.Length > 0)
                Console.WriteLine(Columns, name, "never strikes", "", "", "", "", "");
        }
        return faults;
    }

    /// <summary>
    /// From the first red to the blow: the shortest time of all that hit, or the median of those that were left, since
    /// several foes may mark the same cell.
    /// </summary>
    static double? Warned(Blow[] blows) =>
        blows[0].HasHit
            ? blows.Min(blow => blow.WarnedSeconds)
            : Sorted.At([.. blows.Select(blow => blow.WarnedSeconds ?? 0).Order()], 0.5);

    static string Hits(IEnumerable<Blow> blows) =>
        blows.ToArray() is { Length: > 0 } all ? $"{all.Count(blow => blow.HasHit)} of {all.Length}" : "";

    sealed record Fight(string Name, bool Strikes, List<Blow> Blows);
}
