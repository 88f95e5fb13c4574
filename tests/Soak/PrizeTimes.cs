using System.Text.Json;
using Engine;

/// <summary>
/// The board of prizes: the longest step of its first opening, and what a picture leaves behind while no second
/// changes.
/// </summary>
static class PrizeTimes
{
    [Trial(
        "--prize-times",
        "measures how long the board of prizes keeps the game waiting when it is first opened, and what it leaves "
            + "behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        Task read = driver.Find<ShopManager>().Initialize();
        driver.StepUntil(() => read.IsCompleted, 10);
        var times = new PopupTimes(driver);
        DimensionBannerData board = driver.Find<ShopManager>().GetActiveDimensionBanner();
        (double opening, _) = times.Look(
            () => PopupCanvasManager.Instance.OpenDimensionSummonPopup(board),
            static () => { }
        );
        long atRest = new ShownGame(driver).BytesOfAPicture();
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = opening, bytesOfAPictureAtRest = atRest }));
        return opening < 30 && atRest == 0 ? 0 : 1;
    }
}
