using System.Text.Json;
using Engine;

/// <summary>What a pass of fifty levels costs: the longest of its first steps, with the picture, the longest while it is scrolled, and what a second leaves behind once it lies there.</summary>
static class PassOpening
{
    const int Seconds = 5, Levels = 50, PatienceSeconds = 20;

    [Trial("--pass-times", "measures how long a pass of fifty levels keeps the game waiting when it is first opened and scrolled, and what it leaves behind while it lies there")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var seen = new SpriteList();
        // He comes from the list.
        PassEnterPopupsPopupUI list = Popups.Open<PassEnterPopupsPopupUI>();
        for (int step = 0; step < 2 * Clock.StepsPerSecond; step++) Step();
        // In a test the game waits for its server, and that isn't what is measured.
        (driver.Server.Troubled, driver.Server.LostRequests) = (["gamePassGetDetail"], 1);
        double open = Longest(Clock.StepsPerSecond, step =>
        {
            if (step == 0) driver.Find<PopupCanvasManager>().OpenPassUIBattlePass("stage_clear_main_001", openPurchaseConfirmBattlePass: false);
        });
        PassUIBattlePassController pass = driver.Find<PassUIBattlePassController>();
        driver.Run(PatienceSeconds);
        double scrolled = Longest(Seconds * Clock.StepsPerSecond, step => pass.rewardContentRoot.GoTo(step * Levels / (Seconds * Clock.StepsPerSecond)));
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { levels = pass.rewardContentRoot.Count, openMilliseconds = Math.Round(open, 1), scrollMilliseconds = Math.Round(scrolled, 1), bytesASecondAtRest = least }));
        return pass.rewardContentRoot.Count == Levels && list.IsOpen && open < 30 && scrolled < 10 && least == 0 ? 0 : 1;

        double Longest(int steps, Action<int> act)
        {
            double longest = 0;
            for (int step = 0; step < steps; step++)
            {
                double start = WorkTime.Milliseconds;
                act(step);
                Step();
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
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
