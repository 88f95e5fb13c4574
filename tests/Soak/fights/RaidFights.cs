/*
 * Plays raids against the bosses of the last season, each in a fresh game, and sums them up by
 * difficulty and kind of party. Play signs in, has Enter start the raid, and has FightOn steer one
 * hero after the other until there is a score or the time is up. The run context made in Enter
 * ties them together: damage and score turn up in it, and Play judges the fight by them. A lost
 * raid is only a number in the report, whereas an unstruck boss or a logged error is a finding.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// Lets parties of three heroes fight the boss of each difficulty with the power that it recommends: led by careful and
/// by careless bots, with blessings and without.
/// </summary>
static class RaidFights
{
    /// <summary>
    /// Counted on the game's clock for the whole party, from the moment the run has begun, so
    /// signing in and loading don't use it up.
    /// </summary>
    const double LongestSeconds = 200;
    static readonly PlayerType[] _party = [PlayerType.Warrior, PlayerType.Kaen, PlayerType.Archer];

    /// <param name="only">Only this difficulty; without it all.</param>
    [Trial(
        "--raids",
        "lets a party of the recommended power fight at the border, and reports how often it wins and how fast"
    )]
    public static int Run(int times = 1, BorderBlockadeDifficulty? only = null)
    {
        BorderBlockadeSeasonConfig season = GameDriver.SharedContent.All<BorderBlockadeSeasonConfig>().Last();
        IEnumerable<BorderBlockadeDifficultyConfig> difficulties = season.difficulties.Where(one =>
            only is null || one.difficulty == only
        );
        (bool, bool)[] parties = [(true, true), (true, false), (false, true), (false, false)];
        var results = new List<object>();
        var wrong = new Findings();
        foreach (BorderBlockadeDifficultyConfig difficulty in difficulties)
        foreach ((bool isBlessed, bool isCareful) in parties)
        {
            // Filling the array plays the fights at once, so the figures below share the same
            // results instead of playing again for each. Seeds run from 1 to times, alike for all
            // difficulties and parties. There must be at least one fight, since an average over
            // none throws.
            Fight[] fights =
            [
                .. Enumerable.Range(1, times).Select(seed => Play(difficulty, seed, isBlessed, isCareful, wrong)),
            ];
            // Lost fights have no place in the median, so this is empty if no fight was won. It is
            // put in order because the median is looked up by position.
            List<double> seconds =
            [
                .. fights.Where(static fight => fight.IsWon).Select(static fight => fight.Seconds).Order(),
            ];
            results.Add(
                new
                {
                    difficulty = $"{difficulty.difficulty}",
                    difficulty.recommendedPower,
                    isBlessed,
                    isCareful,
                    won = fights.Count(static fight => fight.IsWon),
                    medianSeconds = Sorted.At(seconds, 0.5),
                    damage = Math.Round(fights.Average(static fight => fight.Damage), 2),
                    heroes = fights.Average(static fight => fight.Heroes),
                }
            );
            // The list holds plain objects, and the serializer then goes by the actual type, so
            // all the properties are written.
            Console.Error.WriteLine(JsonSerializer.Serialize(results[^1]));
        }
        return wrong.Tell(new { times, results });
    }

    static Fight Play(
        BorderBlockadeDifficultyConfig difficulty,
        int seed,
        bool isBlessed,
        bool isCareful,
        Findings wrong
    )
    {
        using GameDriver driver = GameDriver.Start("1.Game", seed: seed);
        driver.SignIn();
        driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        BorderBlockadeService.PendingRunContext run = Enter(driver, difficulty, isBlessed);
        int heroes = FightOn(driver, run, difficulty.recommendedPower, isCareful);
        string where = $"{difficulty.difficulty}, seed {seed}";
        wrong.Expect(run.bossDamageDealt > 0, $"{where}: nobody has struck the boss");
        // The log belongs to this driver, so its errors are taken before the game is closed on
        // return.
        wrong.TakeErrors(driver, where);
        // A score alone is no victory: its damage must reach the boss's full health. Without a
        // score the fight counts as lost with 0 seconds. With 1000 health, 250 damage dealt and no
        // score, the result is not won, 0 s and a share of 0.25. The lower bound of 1 keeps a boss
        // without health from yielding NaN, which the serializer refuses.
        return new(
            run.scoreResult is { damage: var damage } && damage >= run.bossMaxHp,
            (run.scoreResult?.clearTimeMilliseconds ?? 0) / 1000.0,
            run.bossDamageDealt / (double)Math.Max(1, run.bossMaxHp),
            heroes
        );
    }

    static BorderBlockadeService.PendingRunContext Enter(
        GameDriver driver,
        BorderBlockadeDifficultyConfig difficulty,
        bool isBlessed
    )
    {
        BorderBlockadeSeasonConfig season = driver.Content.All<BorderBlockadeSeasonConfig>().Last();
        // The party is copied, so the run can't change the shared array. Lay numbers the slots row
        // by row, three to a row: the second blessing of the second colour gets 1 * 3 + 1 = 4.
        BorderBlockadeService.PendingRunContext run = new()
        {
            config = season,
            difficulty = difficulty.difficulty,
            party = [.. _party],
            practice = true,
            raidBlessPlacements = isBlessed ? Lay(season) : [],
        };
        // Handed over before the mode is started. Play and FightOn keep reading this same object,
        // so it mustn't be replaced by a copy.
        BorderBlockadeService.Instance.PendingRun = run;
        driver
            .Find<GameManager>()
            .TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)difficulty.difficulty, "", 0);
        driver.StepUntil(static () => Whereabouts.IsInRun, 60);
        return run;
    }

    /// <returns>How many heroes the fight has taken.</returns>
    static int FightOn(GameDriver driver, BorderBlockadeService.PendingRunContext run, int power, bool isCareful)
    {
        GameManager game = driver.Find<GameManager>();
        Player? led = null;
        Duelist? bot = null;
        WarningWatch? watch = null;
        int heroes = 0;
        double end = driver.Game.Clock.RealTime + LongestSeconds;
        while (run.scoreResult is null && driver.Game.Clock.RealTime < end)
        {
            driver.Step();
            // Between the fall of one hero and the coming of the next nobody is led, but the game
            // goes on and the time counts.
            if (game.ActivePlayer is not { IsDie: false } hero)
                continue;
            // Watch and bot are bound to one hero, so a new one gets new ones. The old bot lets go
            // first, or its held keys would steer the successor. After two falls with a successor
            // each, heroes is 3.
            if (hero != led)
            {
                bot?.LetGo();
                led = hero;
                watch = new(driver, hero);
                bot = new(driver, watch, isCareful);
                heroes++;
                Strengthen(hero, power);
            }
            // The watch also follows the steps in which the game is paused; only the bot's input
            // waits.
            watch.Step();
            if (game.InGamePlayPauseCheck())
                continue;
            // The foes appear once the hero has crossed the bridge.
            if (game.CurrentRoom?.SpawnedEnemies.Count is null or 0)
                driver.Press(Key.W);
            else
                bot.Step();
        }
        return heroes;
    }

    /// <summary>Raises attack and health equally, until the hero has the recommended power.</summary>
    static void Strengthen(Player hero, int power)
    {
        AttributeSystem stats = hero.AttributeSystem;
        // Each hero gets the whole recommended power, not a third of it. With 3000 recommended and
        // 1500 of his own the factor is 2, so 40 attack becomes 80 and 500 health becomes 1000.
        float more = power / stats.GetCombatPower();
        foreach (StatType stat in (StatType[])[StatType.Attack, StatType.Hp])
            stats.SetBaseStat(stat, stats.GetBaseStat(stat) * more);
        // The new base values must be worked out before the healing, or he would be filled up only
        // to his old maximum.
        stats.ForceRecalculate();
        hero.HealthSystem.RestoreFullHealth();
    }

    /// <summary>Puts three blessings of one colour into each row.</summary>
    static List<BorderBlockadeRaidBlessPlacement> Lay(BorderBlockadeSeasonConfig season) =>
        [
            .. ((BlessTag[])[BlessTag.Power, BlessTag.Scale, BlessTag.Chance]).SelectMany(
                (tag, row) =>
                    season
                        .ResolveBlessEntries()
                        .Where(entry => entry.fixedTag == tag)
                        .Take(3)
                        .Select(
                            (entry, column) =>
                                new BorderBlockadeRaidBlessPlacement
                                {
                                    blessItemId = entry.bless.itemID,
                                    fixedTag = tag,
                                    slotIndex = row * 3 + column,
                                }
                        )
            ),
        ];

    /// <summary>
    /// Damage is the share of the boss's full health, 1 for all of it; Seconds is the clear time of
    /// the score, or 0 without one.
    /// </summary>
    sealed record Fight(bool IsWon, double Seconds, double Damage, int Heroes);
}
