using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>What the quests of the day cost: the longest of their first steps, with the picture, and what a second leaves behind once they are open.</summary>
static class QuestTimes
{
    const int Seconds = 5;

    [Trial("--quest-times", "measures how long the quests of the day keep the game waiting when they are first opened, and what they leave behind while they lie there")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Task read = driver.Find<DailyQuestManager>().SyncAsync();
        driver.StepUntil(() => read.IsCompleted, maxSeconds: 20);
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        other.Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            long start = Stopwatch.GetTimestamp();
            if (step == 0) driver.Find<PopupCanvasManager>().OpenQuestPopup();
            Step();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        int quests = driver.Find<DailyQuestManager>().SelectedQuests.Count;
        Console.WriteLine(JsonSerializer.Serialize(new { quests, openMilliseconds = Math.Round(longest, 1), bytesASecondAtRest = least }));
        return quests > 0 && longest < 30 && least == 0 ? 0 : 1;

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
