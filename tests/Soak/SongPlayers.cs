/*
 * Plays each chart of the festival's songs with simulated presses and prints how well they struck
 * and what a step cost. A few plays of each chart warm up; the counted ones add up kills, score
 * and song time, from which its line of percentages is made. SongPlayer gets LateSeconds to draw
 * the error of a press from. The result is only printed: Play returns 0 whatever was struck.
 */
using Engine;

/// <summary>
/// Many players whose fingers are never quite on the beat play all songs. None of them misses a moment by more than a
/// blow may be off, so whatever they miss is the game's fault.
/// </summary>
static class SongPlayers
{
    /// <summary>
    /// Plays -3 to -1 run to their end but stay out of the sums and the clock. They share the
    /// chance with the rest, so another number here changes the counted plays of a seed.
    /// </summary>
    const int Warming = 3;

    [Trial(
        "--songs",
        "players with unsteady fingers play each chart of the festival; SPREAD is that of their presses, in ms"
    )]
    public static int Play(int plays, int spread = 30, int seed = 1, double attack = 0)
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = driver.Content.Get<MoonCollectSettings>("moon-collect");
        var chance = new SeededChance(seed);
        // No press strays farther than 95 % of the good window, early or late, however large the
        // spread is.
        double most = settings.goodWindowSeconds * 0.95,
            slowest = 0;
        for (int song = 0; song < settings.songs.Length; song++)
            foreach (MoonCollectDifficulty difficulty in settings.songs[song].difficulties)
            {
                (int wanted, int struck, int perfect, int full, int lost) = (0, 0, 0, 0, 0);
                double start = 0,
                    seconds = 0;
                for (int play = -Warming; play < plays; play++)
                {
                    if (play == 0)
                        start = WorkTime.Milliseconds;
                    var player = new SongPlayer(
                        settings.CreateRun(song, difficulty.level),
                        attack > 0 ? attack : difficulty.attackDurationSeconds,
                        LateSeconds
                    );
                    player.PlayToEnd(Clock.StepSeconds);
                    if (play < 0)
                        continue;
                    MoonCollectRhythmRun run = player.Run;
                    wanted += run.MonsterCount;
                    struck += run.Kills;
                    // Takes 70 points for each kill and 30 more for a perfect one: 10 kills with
                    // 820 points give (820 - 700) / 30 = 4.
                    perfect += (run.Score - run.Kills * 70) / 30;
                    full += run.FullCombo ? 1 : 0;
                    lost += run.Failed ? 1 : 0;
                    seconds += run.SongTime + 1;
                }
                double step = (WorkTime.Milliseconds - start) / (seconds * Clock.StepsPerSecond);
                // The highest of the charts' averages, not the longest single step.
                slowest = Math.Max(slowest, step);
                Console.WriteLine(
                    $"{difficulty.chart, -10} struck {100.0 * struck / wanted:0.00} %, perfectly "
                        + $"{100.0 * perfect / wanted:0} %, full combos {100.0 * full / plays:0} %, lost "
                        + $"{100.0 * lost / plays:0} %, {step * 1000:0.0} us a step"
                );
            }
        Console.WriteLine($$"""{"plays":{{plays}},"spread":{{spread}},"slowestStepMs":{{slowest:0.0000}}}""");
        return 0;

        // Twelve even chances together are spread like those of a hand.
        double LateSeconds() =>
            Math.Clamp((Enumerable.Range(0, 12).Sum(_ => chance.NextDouble()) - 6) * spread / 1000, -most, most);
    }
}
