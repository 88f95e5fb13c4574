using System.Text.Json;
using Engine;

/// <summary>
/// What the board of gifts costs when it is first opened: the longest of its steps, with the picture.
/// </summary>
static class GiftTimes
{
    [Trial(
        "--gift-times",
        "measures how long the board of gifts keeps the game waiting when it is first opened, as it ships after "
            + "dotnet publish tests/Soak"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        DailyService.DailyGiftStatus status = driver.Ask(static _ =>
            DailyService.GetDailyGiftStatusAsync(null, forceRefresh: false)
        );
        var shown = new ShownGame(driver);
        shown.Visit<GiveUpPopup>();
        double first = Open(Popups.Get<DailyGiftPopup>, status);
        // Another board, made of the same parts.
        status = driver.Ask(static _ =>
            DailyService.GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.DudiWelcome, forceRefresh: false)
        );
        double second = Open(Popups.Get<DailyGiftDudiPopup>, status);
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = first, secondMilliseconds = second }));
        return first < 30 ? 0 : 1;

        double Open(Func<DailyGiftPopup> find, DailyService.DailyGiftStatus status)
        {
            double longest = shown.Run(first: () => find().Controller.OpenFromPreloadedStatus(status));
            find().Close();
            shown.Run();
            return longest;
        }
    }
}
