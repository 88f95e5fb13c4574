using System.Text.Json;
using Engine;

/// <summary>
/// What it costs to offer food at the gate: the longest of the first steps, with the picture, and what a second leaves
/// behind once it is open. As the first popup of all it needs code compiled ahead, as players have it.
/// </summary>
static class FoodTimes
{
    [Trial(
        "--food-times",
        "measures how long the way to eat keeps the game waiting when it first opens, and what it leaves behind "
            + "while it is open"
    )]
    public static int Measure(bool first = false)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(async _ =>
        {
            await Task.WhenAll(driver.Find<ShopManager>().Initialize(), purse.InitializeCurrency());
            return true;
        });
        var shown = new ShownGame(driver);
        // He has chosen his stage before, unless he comes from the camp's own button.
        if (first)
            shown.Run(2);
        else
            shown.VisitGate();
        double open = shown.Run(first: () =>
            driver.Find<PopupCanvasManager>().OpenSatietyChargePopup(static () => { }, 10)
        );
        long full = shown.BytesASecond();
        purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 1, 1);
        shown.Run(3);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = open,
                    bytesASecondAtRest = full,
                    bytesASecondWhileItGrows = shown.BytesASecond(),
                }
            )
        );
        return open < 30 && full == 0 ? 0 : 1;
    }
}
