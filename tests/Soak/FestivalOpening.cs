using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>What the festival's entry costs: the longest of its first steps, with the picture, and what a second at rest leaves behind.</summary>
static class FestivalOpening
{
    const int Seconds = 5;

    [Trial("--festival-times", "measures how long the moon festival's entry keeps the game waiting when it is first opened, and what it leaves behind while it is open")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        var seen = new SpriteList();
        driver.StepUntil(() => driver.Find<GameManager>() is { CurrentState: GameManager.GameState.Camp } game && !game.InGamePlayPauseCheck(), 10);
        driver.Manager<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Popups.Open<EventModePopupUI>().controller.ShowChallengeTab();
        Play(2);
        MoonFestivalPopupController festival = driver.Find<MoonFestivalPopupController>();
        festival.BindStatus(new() { eventId = "moon", active = true, minigameEnabled = true, minigameRewardsAvailable = true, minigameRemaining = 1200 }, 0);
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            long start = Stopwatch.GetTimestamp();
            if (step == 0) festival.OpenEntry();
            Step();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Play(Seconds);
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Play(1);
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(longest, 1), bytesASecondAtRest = least }));
        return longest < 30 ? 0 : 1;

        void Play(int seconds)
        {
            for (int steps = seconds * Clock.StepsPerSecond; steps > 0; steps--) Step();
        }

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
