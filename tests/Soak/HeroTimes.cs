using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>What the choice of a hero costs: the longest step while it first opens, while one hero after the other steps into the light, and what a second leaves behind at rest.</summary>
static class HeroTimes
{
    const int Seconds = 5;

    [Trial("--hero-times", "measures how long the choice of a hero keeps the game waiting when it is first opened and when another steps into the light, and what it leaves behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        LongestOf(Clock.StepsPerSecond);
        other.Close();
        LongestOf(Clock.StepsPerSecond);
        double open = LongestOf(Clock.StepsPerSecond, () => driver.Find<PopupCanvasManager>().OpenCharacterSelectPopup()), change = 0;
        CharacterSelectUIController screen = Popups.Get<CharacterSelectPopupUI>().controller;
        foreach (CharacterSelectSlot slot in screen.Slots.ToList()) change = Math.Max(change, LongestOf(Clock.StepsPerSecond, () => screen.Select(slot.playerType)));
        double about = LongestOf(Clock.StepsPerSecond, () => screen.views.Show(HeroView.About));
        for (InfoTab tab = InfoTab.Blooming; tab <= InfoTab.Story; tab++) about = Math.Max(about, LongestOf(Clock.StepsPerSecond, () => screen.details.BeginTabTransition(tab)));
        long least = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            LongestOf(Clock.StepsPerSecond);
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(open, 1), changeMilliseconds = Math.Round(change, 1), pageMilliseconds = Math.Round(about, 1), bytesASecondAtRest = least }));
        return open < 30 && change < 16 && about < 16 && least == 0 ? 0 : 1;

        double LongestOf(int steps, Action? first = null)
        {
            double longest = 0;
            for (; steps > 0; steps--)
            {
                long start = Stopwatch.GetTimestamp();
                first?.Invoke();
                first = null;
                driver.Step();
                seen.Clear();
                driver.Game.Screens.Draw(seen);
                longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return longest;
        }
    }
}
