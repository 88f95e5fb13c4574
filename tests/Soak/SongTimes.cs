/*
 * Starts the last song of the list at its highest level, lets it play without any press, and
 * prints what its steps cost.
 */
using System.Text.Json;
using Engine;

/// <summary>The fullest song of the festival, which plays itself.</summary>
static class SongTimes
{
    /// <summary>
    /// Given to StepTimes as its warm-up: these seconds of the song are played but not counted.
    /// </summary>
    const int LeadSeconds = 25;

    [Trial(
        "--song-times",
        "measures what a step of the festival's fullest song costs, with all that is seen and heard of it"
    )]
    public static int Measure(int seconds = 40)
    {
        using GameDriver driver = GameDriver.Start("rhythm");
        driver.Run(0.1f);
        driver.Press(Key.P);
        MoonCollectSession session = driver.Find<RhythmTryout>().Session;
        session.SelectSong(session.Settings.songs.Length - 1);
        session.SelectDifficulty(MoonCollectDifficulty.MaxLevel);
        session.StartPlay();
        SoundMixer mixer = Game.Of<SoundMixer>();
        StepTimes song = StepTimes.Measure(driver.Game, seconds, LeadSeconds, () =>
        {
            // Input and mixer are moved on before the clock of StepTimes starts, so their own work
            // is not in the figures.
            driver.Input.Begin((driver.Game.Clock.Step + 1) / (double)Clock.StepsPerSecond);
            mixer.Step(Clock.StepSeconds);
        });
        // The figures count only if the song was really played: a missing run, a broken combo or
        // 100 kills or fewer make the trial fail.
        bool isWhole = session.PlayRun is { ComboBroken: false, Kills: > 100 };
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    session.PlayRun?.Kills,
                    isWhole,
                    song,
                }
            )
        );
        return isWhole ? 0 : 1;
    }
}
