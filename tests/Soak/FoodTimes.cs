using System.Text.Json;
using Engine;

/// <summary>
/// What it costs to offer food at the gate: the longest of the first steps, with the picture, and what a second leaves behind once it
/// is open. As the first popup of all it needs code compiled ahead, as players have it.
/// </summary>
static class FoodTimes
{
    const int Seconds = 5;

    [Trial("--food-times", "measures how long the way to eat keeps the game waiting when it first opens, and what it leaves behind while it is open")]
    public static int Measure(bool first = false)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(async _ => { await Task.WhenAll(driver.Find<ShopManager>().Initialize(), purse.InitializeCurrency()); return true; });
        var seen = new SpriteList();
        // He has chosen his stage before, unless he comes from the camp's own button.
        DungeonEnterPopupUI? before = first ? null : Popups.Get<DungeonEnterPopupUI>();
        before?.OpenForDungeonEntry(null);
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        before?.Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            double start = WorkTime.Milliseconds;
            if (step == 0) driver.Find<PopupCanvasManager>().OpenSatietyChargePopup(static () => { }, 10);
            Step();
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        double full = BytesASecond();
        purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 1, 1);
        for (int step = 0; step < 3 * Clock.StepsPerSecond; step++) Step();
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(longest, 1), bytesASecondAtRest = full, bytesASecondWhileItGrows = BytesASecond() }));
        return longest < 30 && full == 0 ? 0 : 1;

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }

        long BytesASecond()
        {
            long least = long.MaxValue;
            for (int second = 0; second < Seconds; second++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
                least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
            }
            return least;
        }
    }
}
