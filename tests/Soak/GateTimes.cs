using System.Text.Json;
using Engine;

/// <summary>What the gate's screen costs when it first opens, what a counted hit adds to its step, and what calm labels leave behind.</summary>
static class GateTimes
{
    const int Hits = 11, Runs = 30, Seconds = 12;

    [Trial("--gate-times", "measures how long the gate's screen keeps the game waiting when it first opens, and what counted hits and calm labels cost")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(() => game is { CurrentRoom: not null, onTransition: false } && !game.InGamePlayPauseCheck(), 60);
        LateGame.Fill(driver.Find<SaveLoadDataManager>());
        var seen = new SpriteList();
        for (int step = 0; step < 5 * Clock.StepsPerSecond; step++) Step();
        // Somebody has looked at his settings before.
        Popups.Open<SettingsPopupUI>();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        Popups.Get<SettingsPopupUI>().Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            double start = WorkTime.Milliseconds;
            if (step == 0) driver.Find<PopupCanvasManager>().OpenDungeonEnterPopup(static _ => { });
            Step();
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        Popups.Get<DungeonEnterPopupUI>().Close();
        for (int step = 0; step < Clock.StepsPerSecond; step++) Step();

        var hits = new Spread();
        var route = new CampaignStageRoute { chapterId = CampaignProgressService.Chapter1Id };
        (SaveLoadDataManager save, double first) = (driver.Find<SaveLoadDataManager>(), 0);
        (save.ActiveRun.runId, save.ActiveRun.campaignRoute) = ("measured", route);
        for (int run = 0; run < Runs; run++)
        {
            CampaignRunObjectiveTracker.BeginRun(route);
            for (int hit = 0; hit < Hits; hit++)
            {
                double start = WorkTime.Milliseconds;
                CampaignRunObjectiveTracker.RecordPlayerHit();
                double milliseconds = WorkTime.Milliseconds - start;
                if (run + hit == 0) first = milliseconds;
                hits.Add(milliseconds);
                Step();
            }
        }

        StageEntry.Begin(route);
        driver.StepUntil(() => game is { CurrentState: GameManager.GameState.InRun, onTransition: false } && game.CurrentRoomPhase != GameManager.RoomPhase.None, 60);
        // Nobody fights, and the labels stay as they are.
        game.CurrentRoom!.KillAllEnemies(); // A run has one.
        long labels = long.MaxValue;
        for (int second = 0; second < Seconds; second++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < Clock.StepsPerSecond; step++) Step();
            labels = Math.Min(labels, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Math.Round(longest, 1), hitMilliseconds = new { first = Math.Round(first, 3), median = hits.At(0.5), of99In100 = hits.At(0.99), most = hits.Most }, calmBytesASecond = labels }));
        return longest < 30 && hits.At(0.99) < 1 && labels == 0 ? 0 : 1;

        void Step()
        {
            driver.Step();
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
