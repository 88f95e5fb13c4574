using System.Text.Json;
using Engine;

/// <summary>
/// What a pass of fifty levels costs: the longest of its first steps, with the picture, the longest while it is
/// scrolled, and what a second leaves behind once it lies there.
/// </summary>
static class PassOpening
{
    const int Seconds = 5,
        Levels = 50,
        PatienceSeconds = 20;

    [Trial(
        "--pass-times",
        "measures how long a pass of fifty levels keeps the game waiting when it is first opened and scrolled, and "
            + "what it leaves behind while it lies there"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var shown = new ShownGame(driver);
        // He comes from the list.
        PassEnterPopupsPopupUI list = Popups.Open<PassEnterPopupsPopupUI>();
        shown.Run(2);
        // In a test the game waits for its server, and that isn't what is measured.
        (driver.Server.Troubled, driver.Server.LostRequests) = (["gamePassGetDetail"], 1);
        double open = shown.Run(first: () =>
            driver
                .Find<PopupCanvasManager>()
                .OpenPassUIBattlePass("stage_clear_main_001", openPurchaseConfirmBattlePass: false)
        );
        PassUIBattlePassController pass = driver.Find<PassUIBattlePassController>();
        driver.Run(PatienceSeconds);
        double scrolled = shown.RunSteps(Seconds * Clock.StepsPerSecond, step =>
            pass.rewardContentRoot.GoTo(step * Levels / (Seconds * Clock.StepsPerSecond))
        );
        long atRest = shown.BytesASecond();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    levels = pass.rewardContentRoot.Count,
                    openMilliseconds = open,
                    scrollMilliseconds = scrolled,
                    bytesASecondAtRest = atRest,
                }
            )
        );
        return pass.rewardContentRoot.Count == Levels && list.IsOpen && open < 30 && scrolled < 10 && atRest == 0
            ? 0
            : 1;
    }
}
