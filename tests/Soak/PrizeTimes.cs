using System.Text.Json;
using Engine;

/// <summary>The board of prizes: the longest step of its first opening, and what a picture leaves behind while no second changes.</summary>
static class PrizeTimes
{
    const int Pictures = 600, StepsOfPicture = 2;

    [Trial("--prize-times", "measures how long the board of prizes keeps the game waiting when it is first opened, and what it leaves behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        Task read = driver.Find<ShopManager>().Initialize();
        driver.StepUntil(() => read.IsCompleted, 10);
        var times = new PopupTimes(driver);
        DimensionBannerData board = driver.Find<ShopManager>().GetActiveDimensionBanner()!; // There is always one.
        (double opening, _) = times.Look(() => PopupCanvasManager.Instance?.OpenDimensionSummonPopup(board), static () => { });
        var seen = new SpriteList();
        var bytes = new long[Pictures];
        for (int i = 0; i < Pictures; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < StepsOfPicture; step++) driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(bytes);
        // A few of them show a new second.
        long atRest = bytes[Pictures * 9 / 10];
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = opening, bytesOfAPictureAtRest = atRest }));
        return opening < 30 && atRest == 0 ? 0 : 1;
    }
}
