using System.Text.Json;
using Engine;

/// <summary>What the board of gifts costs when it is first opened: the longest of its steps, with the picture.</summary>
static class GiftTimes
{
    [Trial("--gift-times", "measures how long the board of gifts keeps the game waiting when it is first opened, as it ships after dotnet publish tests/Soak")]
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
        double first = Open(Popups.Get<DailyGiftPopup>, status);
        // Another board, made of the same parts.
        status = driver.Ask(static _ => DailyService.GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.DudiWelcome, forceRefresh: false))!; // As above.
        double second = Open(Popups.Get<DailyGiftDudiPopup>, status);
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(first, 1), secondMilliseconds = Math.Round(second, 1) }));
        return first < 30 ? 0 : 1;

        double Open(Func<DailyGiftPopup> find, DailyService.DailyGiftStatus status)
        {
            double longest = 0;
            for (int step = 0; step < Clock.StepsPerSecond; step++)
            {
                double start = WorkTime.Milliseconds;
                if (step == 0) find().Controller.OpenFromPreloadedStatus(status);
                Step();
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
            find().Close();
            for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
            return longest;
        }

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
