/*
 * Runs every chosen pairing of boss, hero and seed as a fight in a game of its own, several at
 * once. Play steps the game, the watch for warnings and the bot in turn until the room is cleared
 * or time is up, and counts falls and lost health through events. Run then groups the fights by
 * boss and hero and prints a row for each pair, the quickest hero of a boss first. Falls only show
 * in the table; the trial fails when a fight reaches the time limit.
 */
using System.Collections.Concurrent;

/// <summary>
/// An ordinary careful hand fights each boss with each hero, to find bosses who are much harder for some of them. A
/// hero who falls rises at once, so that each fight shows how long the boss lasts.
/// </summary>
static class HeroBosses
{
    /// <summary>
    /// Seconds of the game's clock for one fight, counted from when the bot may begin.
    /// </summary>
    const double LongestSeconds = 480;

    /// <param name="only">Parts of the names of bosses; without it all are fought.</param>
    /// <param name="heroes">Only these heroes; without it all.</param>
    [Trial(
        "--hero-bosses",
        "lists how long a careful bot fights each boss with each hero, and how often he falls; --heroes NAME,NAME"
    )]
    public static int Run(string[]? only = null, string[]? heroes = null, int times = 1)
    {
        heroes ??= [.. Enum.GetValues<PlayerType>().Where(HeroRecords.IsHero).Select(static hero => $"{hero}")];
        (EnemyData Boss, StageType Stage)[] bosses =
        [
            .. BossDuels
                .Living(GameDriver.SharedContent)
                .Where(one => only is null || only.Any($"{one.Boss.enemyType}".Contains)),
        ];
        // Fights end on several threads and in any order, so they are gathered in a concurrent bag
        // and sorted only for the table.
        var fights = new ConcurrentBag<Fight>();
        Parallel.ForEach(
            // One after the other, since some take much longer.
            Partitioner.Create(
                from one in bosses
                from hero in heroes
                from seed in Enumerable.Range(1, times)
                select (one.Boss, one.Stage, Hero: hero, Seed: seed),
                EnumerablePartitionerOptions.NoBuffering
            ),
            one => fights.Add(Play(one.Boss.enemyType, one.Stage, one.Hero, one.Seed))
        );
        const string Columns = "{0,-34}{1,-9}{2,6}{3,8}{4,6}{5,7}{6,7}";
        Console.WriteLine(Columns, "", "", "won", "median", "most", "falls", "lost");
        foreach (
            var same in fights
                .GroupBy(static fight => (Boss: $"{fight.Boss} ({fight.Stage})", fight.Hero))
                .OrderBy(static same => same.Key.Boss, StringComparer.Ordinal)
                .ThenBy(static same => same.Average(static fight => fight.Seconds))
        )
        {
            // The median and the longest time are read by their place in the list, so it has to be
            // in order.
            List<double> seconds = [.. same.Select(static fight => fight.Seconds).Order()];
            // Only a fight without a single fall counts as won. With times = 3 and falls of 0, 2
            // and 0, the row shows 2/3 and 0.7 falls.
            Console.WriteLine(
                Columns,
                same.Key.Boss,
                same.Key.Hero,
                $"{same.Count(static fight => fight.Falls == 0)}/{times}",
                $"{Sorted.At(seconds, 0.5):0}",
                $"{Sorted.At(seconds, 1):0}",
                $"{same.Average(static fight => fight.Falls):0.0}",
                $"{same.Average(static fight => fight.Lost):0.0}"
            );
        }
        return fights.Any(static fight => fight.Seconds >= LongestSeconds) ? 1 : 0;
    }

    static Fight Play(EnemyType boss, StageType stage, string hero, int seed)
    {
        using GameDriver driver = GameDriver.Start(seed: seed);
        Player player = BossFights.Begin(driver, stage, seed, boss, hero.ToLowerInvariant());
        RoomController room = driver.Find<GameManager>().CurrentRoom;
        int falls = 0;
        double lost = 0;
        // Measured in whole health bars: with 200 health, hits of 50 and 100 add up to 0.75.
        // Healing takes nothing off, so the sum can go beyond 1.
        player.HealthSystem.OnDamaged += hit => lost += hit.DamageToHealth / (double)player.MaxHp;
        player.HealthSystem.OnFatalDamage += _ =>
        {
            falls++;
            // The health is refilled through After with no delay, not within the handler of the
            // hit.
            player.After(0, player.HealthSystem.RestoreFullHealth);
            return true;
        };
        var watch = new WarningWatch(driver, player);
        var bot = new Duelist(driver, watch, isCareful: true, new Random(seed));
        // The clock is read after the boss's room has been entered, so getting there isn't part of
        // the fight.
        double start = driver.Game.Clock.RealTime;
        while (!room.IsCleared && driver.Game.Clock.RealTime < start + LongestSeconds)
        {
            // The order matters: the game moves first, the watch then sees the new state, and the
            // bot decides by it.
            driver.Step();
            watch.Step();
            bot.Step();
        }
        // A fight that was broken off has at least LongestSeconds here, which is how Run
        // recognises it.
        return new($"{boss}", $"{stage}", hero, driver.Game.Clock.RealTime - start, falls, lost);
    }

    sealed record Fight(string Boss, string Stage, string Hero, double Seconds, int Falls, double Lost);
}
