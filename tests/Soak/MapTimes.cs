using System.Text.Json;
using Engine;

/// <summary>What the map costs with all 150 stages open: the longest of its first steps with the picture, its list, scrolling from end to end, and what it leaves behind at rest.</summary>
static class MapTimes
{
    const int Seconds = 5;

    [Trial("--map-times", "measures how long the map with all stages open keeps the game waiting when it is first opened, listed and scrolled, and what it leaves behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false } && !game.InGamePlayPauseCheck(), 60);
        // Nobody tells the server of it, and it must not tell of itself.
        driver.Server.IsCut = true;
        Fill(driver.Find<SaveLoadDataManager>());
        var seen = new SpriteList();
        for (int step = 0; step < 5 * Clock.StepsPerSecond; step++) Step();
        // Somebody has looked at his settings before.
        Popups.Open<SettingsPopupUI>();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        Popups.Get<SettingsPopupUI>().Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        long camp = Rest();
        // For him the gate makes the map together with the camp, under its cover.
        CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double opening = Longest(1, _ => driver.Find<PopupCanvasManager>().OpenCampaignStageSelectionPopup(static (_, _) => { }));
        for (int step = 0; step < 3 * Clock.StepsPerSecond; step++) Step();
        map.chapterLeftButton.Press();
        map.SelectDifficulty(CampaignDifficulty.Normal);
        for (int step = 0; step < 3 * Clock.StepsPerSecond; step++) Step();
        long rest = Rest();
        double another = Longest(Clock.StepsPerSecond, step =>
        {
            if (step == 0) map.stageLeftButton.Press();
        });
        double list = Longest(1, _ => map.listButton.Press()), scroll = Longest(2 * Clock.StepsPerSecond, step =>
        {
            if (step == 0) map.list.stages.GoTo(map.list.stages.Count - 1, 1.5f);
        });
        long listed = Rest();
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Round(opening), anotherStageMilliseconds = Round(another), listMilliseconds = Round(list), scrollMilliseconds = Round(scroll), rows = map.list.stages.Count, bytesASecondOfCamp = camp, bytesASecondAtRest = rest, bytesASecondOfList = listed }));
        return map.list.stages.Count == 100 && opening < 30 && list < 30 && scroll < 16 && rest <= camp && listed <= camp ? 0 : 1;

        static void Fill(SaveLoadDataManager save)
        {
            LateGame.Fill(save);
            (save.ActiveRun.runInProgress, save.ActiveRun.runId) = (false, "");
            CampaignProgressData all = save.Server.campaignProgress = new() { legacyMigrationCompleted = true };
            save.Server.highestNormalStageCleared = 49;
            foreach ((string chapter, int stages) in new[] { (CampaignProgressService.Chapter1Id, 50), (CampaignProgressService.Chapter2Id, 25) })
                foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
                {
                    all.tracks.Add(new() { chapterId = chapter, difficulty = difficulty, unlocked = true, highestClearedStageIndex = stages - 1 });
                    for (int stage = 0; stage < stages; stage++) all.stageStates.Add(new() { chapterId = chapter, difficulty = difficulty, stageIndex = stage, maxStars = 1 + stage % 3, completedObjectiveMask = (2 << stage % 3) - 1 });
                }
        }

        static double Round(double milliseconds) => Math.Round(milliseconds, 1);

        long Rest()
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

        double Longest(int steps, Action<int> act)
        {
            double longest = 0;
            for (int step = 0; step < Math.Max(steps, Clock.StepsPerSecond / 2); step++)
            {
                double start = WorkTime.Milliseconds;
                if (step < steps) act(step);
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
