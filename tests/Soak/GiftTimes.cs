using System.Text.Json;
using Engine;

/// <summary>What the board of gifts costs when it is first opened: the longest of its steps, with the picture.</summary>
static class GiftTimes
{
    [Trial("--gift-times", "measures how long the board of gifts keeps the game waiting when it is first opened")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        DailyService.DailyGiftStatus status = driver.Ask(static _ => DailyService.GetDailyGiftStatusAsync(null, forceRefresh: false))!; // The line is there.
        var seen = new SpriteList();
        // Other popups have been seen by then.
        Popups.Open<GiveUpPopup>();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        Popups.Get<GiveUpPopup>().Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            double start = WorkTime.Milliseconds;
            if (step == 0) Popups.Get<DailyGiftPopup>().Controller.OpenFromPreloadedStatus(status);
            Step();
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        Console.WriteLine(JsonSerializer.Serialize(new { isOpen = Popups.Get<DailyGiftPopup>().IsOpen, openMilliseconds = Math.Round(longest, 1), bytesASecondAtRest = GC.GetAllocatedBytesForCurrentThread() - before }));
        return longest < 30 ? 0 : 1;

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
