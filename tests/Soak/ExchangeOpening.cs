using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>What the exchange costs: the longest of its first steps, with the picture, and what a second leaves behind while the same time is shown.</summary>
static class ExchangeOpening
{
    const int Seconds = 5;

    [Trial("--exchange-times", "measures how long the exchange keeps the game waiting when it is first opened, and what it leaves behind while it is open")]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        other.Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double shop = Longest(static () => PopupCanvasManager.Instance?.OpenExchangeShopPopup());
        for (int step = 0; step < 5 * Clock.StepsPerSecond; step++) Step();
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        double question = Longest(static () => PopupCanvasManager.Instance?.OpenExchangeConfirmPopup("universal_crystal_stone", static _ => Task.FromResult(true)));
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(shop, 1), questionMilliseconds = Math.Round(question, 1), bytesASecondAtRest = least }));
        return Popups.Get<ExchangeConfirmPopupUI>().IsOpen && shop < 30 && question < 30 && least == 0 ? 0 : 1;

        double Longest(Action open)
        {
            double longest = 0;
            for (int step = 0; step < Clock.StepsPerSecond; step++)
            {
                long start = Stopwatch.GetTimestamp();
                if (step == 0) open();
                Step();
                longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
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
