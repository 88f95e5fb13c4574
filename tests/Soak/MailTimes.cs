using System.Diagnostics;
using System.Text.Json;
using Engine;
using OutGame.Boot;

/// <summary>What a full mailbox costs: the longest of its first steps, with the picture, and what a second leaves behind once it is open.</summary>
static class MailTimes
{
    const int Letters = 100, Seconds = 5;

    [Trial("--mail-times", "measures how long 100 letters keep the game waiting when they are first opened, and what they leave behind while they lie there")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn("somebody");
        driver.Server.IsCut = true;
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        long now = driver.Game.Clock.GetUtcNow().ToUnixTimeSeconds();
        PreloadSessionCache.Instance.MailInbox = [.. Enumerable.Range(0, Letters).Select(letter => new MailService.MailItem
        {
            id = $"{letter}", subject = "Mail_Tutorial_Rewards", body = $"The {letter}th letter of a very long summer.", createdAt = now - letter, expiresAt = now + (letter + 1) * 86400, claimed = letter % 5 == 4,
            attachments = [new() { type = "StarGem", amount = 100 }, new() { type = "chocolate", amount = 2 }, new() { type = "goldenKey", amount = 1 }],
        })];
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
            if (step == 0) driver.Find<PopupCanvasManager>().OpenPostPopup();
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
        int shown = Popups.Get<PostPopupUI>().Inbox.Count;
        Console.WriteLine(JsonSerializer.Serialize(new { letters = shown, openMilliseconds = Math.Round(longest, 1), bytesASecondAtRest = least }));
        return shown == Letters && longest < 30 && least == 0 ? 0 : 1;

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
