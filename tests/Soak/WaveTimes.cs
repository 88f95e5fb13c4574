/*
 * Compares the cost of a step in a crowded room with that in the same room once it is empty. Three
 * waves are beaten at once to get to the large one, which is then left to fill up around an
 * immortal hero and measured. IsBeaten is both the question and the means: it heals the hero and
 * kills the foes each time it is asked.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// The last and largest wave before the boss fills its room, and nobody falls. Then all fall, and the hero stands
/// there.
/// </summary>
static class WaveTimes
{
    const int BeforeTheLargest = 3;

    /// <summary>The time played is saved every ten seconds, which takes four steps.</summary>
    const float StepsOfSaving = 0.4f;

    [Trial("--waves", "measures what a step costs in a room full of waves, and once it is calm")]
    public static int Measure(int seconds)
    {
        using GameDriver driver = GameDriver.Start("special");
        TotemWaves.Enter(driver);
        (GameManager game, WaveModeManager waves) = (driver.Find<GameManager>(), driver.Find<WaveModeManager>());
        for (int wave = 0; wave < BeforeTheLargest; wave++)
        {
            waves.waveStartEvent?.Invoke();
            driver.StepUntil(IsBeaten, 120);
            // Without a portal the next wave starts in the same room. Otherwise the floor changes
            // first.
            if (waves.CurrentState != WaveModeManager.WaveState.BossPortalReady)
                continue;
            game.MoveToNextFloor();
            driver.StepUntil(() => !game.onTransition && waves.CurrentState == WaveModeManager.WaveState.Waiting, 15);
        }
        game.ActivePlayer?.HealthSystem?.SetCheatImmortal(true);
        waves.waveStartEvent?.Invoke();
        StepTimes full = StepTimes.Measure(driver.Game, seconds, warmUpSeconds: 42);
        // Counted before the foes are killed for the calm measurement.
        int foes = waves.LivingEnemies;
        driver.StepUntil(IsBeaten, 30);
        StepTimes calm = StepTimes.Measure(driver.Game, seconds, warmUpSeconds: 10);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    foes,
                    full,
                    calm,
                }
            )
        );
        // For 60 seconds, 24 steps with garbage are allowed in the calm room.
        return calm.WithGarbage <= seconds * StepsOfSaving && full.Most < 16 ? 0 : 1;

        bool IsBeaten()
        {
            game.ActivePlayer?.HealthSystem?.RestoreFullHealth();
            if (game.CurrentRoom is { HasLivingEnemies: true } room)
                room.KillAllEnemies();
            return waves.CurrentState != WaveModeManager.WaveState.InWave;
        }
    }
}
