using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>What the profile and its two popups cost at their first opening, what new scripts cost while they are written, and what a second leaves behind at rest.</summary>
static class ProfileTimes
{
    const int Seconds = 5;

    [Trial("--profile-times", "measures how long the profile, the names and the looks keep the game waiting when they are first opened and written, and what they leave behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Longest(static () => { });
        other.Close();
        Longest(static () => { });
        Dictionary<string, double> milliseconds = [];
        Dictionary<string, long> atRest = [];
        Open<UserProfilePopupUI>("profile");
        Open<ProfileCustomSubPopup>("looks");
        milliseconds["frames"] = Longest(static () => Popups.Get<ProfileCustomSubPopup>().tabs.Choose(1));
        Popups.Get<ProfileCustomSubPopup>().Close();
        Longest(static () => { });
        Open<NameEditSubPopup>("name");
        foreach (string script in (string[])["가나다", "José", "Имя", "なまえ", "名前"])
            milliseconds[script] = Longest(() => Popups.Get<NameEditSubPopup>().nicknameInput.Written = script);
        Console.WriteLine(JsonSerializer.Serialize(new { milliseconds, bytesASecondAtRest = atRest }, new JsonSerializerOptions { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping }));
        return milliseconds.Values.All(static one => one < 30) && atRest.Values.All(static bytes => bytes == 0) ? 0 : 1;

        void Open<T>(string name) where T : PopupUI
        {
            milliseconds[name] = Longest(static () => Popups.Open<T>());
            long least = long.MaxValue;
            for (int second = 0; second < Seconds; second++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
                least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
            }
            atRest[name] = least;
        }

        double Longest(Action begin)
        {
            double longest = 0;
            for (int step = 0; step < Clock.StepsPerSecond; step++)
            {
                long start = Stopwatch.GetTimestamp();
                if (step == 0) begin();
                Step();
                longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return Math.Round(longest, 1);
        }

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
