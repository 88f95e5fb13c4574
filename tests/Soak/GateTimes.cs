/*
 * Measure takes three measurements in one game, and their order counts. The gate's popup comes
 * first, while it has never been open; then hits are recorded from the camp, with a step of the
 * game after each; and only then is a real run entered, where the enemies are killed and the bytes
 * allocated in a quiet room are counted. It passes if the opening, the slowest hits and the bytes
 * all stay within their limits.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the gate's screen costs when it first opens, what a counted hit adds to its step, and what calm labels leave
/// behind.
/// </summary>
static class GateTimes
{
    /// <summary>
    /// 30 runs of 11 hits give 330 samples. Seconds is how long the quiet room is watched.
    /// </summary>
    const int Hits = 11,
        Runs = 30,
        Seconds = 12;

    [Trial(
        "--gate-times",
        "measures how long the gate's screen keeps the game waiting when it first opens, and what counted hits and "
            + "calm labels cost"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(
            () => game is { CurrentRoom: not null, onTransition: false } && !game.InGamePlayPauseCheck(),
            60
        );
        LateGame.Fill(driver.Find<SaveLoadDataManager>());
        var shown = new ShownGame(driver);
        shown.Run(5);
        // Another popup is shown before, so what the first popup of all costs isn't put down to
        // the gate.
        shown.Visit<SettingsPopupUI>();
        double open = shown.Run(first: () => driver.Find<PopupCanvasManager>().OpenDungeonEnterPopup(static _ => { }));
        Popups.Get<DungeonEnterPopupUI>().Close();
        shown.Run();

        var hits = new Spread();
        // No run has been entered yet, so the save is given an id and a route by hand for the
        // tracker to work with.
        var route = new CampaignStageRoute { chapterId = CampaignProgressService.Chapter1Id };
        (SaveLoadDataManager save, double first) = (driver.Find<SaveLoadDataManager>(), 0);
        (save.ActiveRun.runId, save.ActiveRun.campaignRoute) = ("measured", route);
        for (int run = 0; run < Runs; run++)
        {
            CampaignRunObjectiveTracker.BeginRun(route);
            for (int hit = 0; hit < Hits; hit++)
            {
                // Only the recording lies between the two readings. Adding to the spread and
                // stepping the game come after the second.
                double start = WorkTime.Milliseconds;
                CampaignRunObjectiveTracker.RecordPlayerHit();
                double milliseconds = WorkTime.Milliseconds - start;
                // True for the very first hit alone, which is reported by itself, as a median over
                // 330 would hide it. It counts in the spread as well.
                if (run + hit == 0)
                    first = milliseconds;
                hits.Add(milliseconds);
                shown.Step();
            }
        }

        StageEntry.Begin(route);
        driver.StepUntil(
            () =>
                game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
                && game.CurrentRoomPhase != GameManager.RoomPhase.None,
            60
        );
        // Nobody fights, and the labels stay as they are.
        game.CurrentRoom.KillAllEnemies();
        long labels = shown.BytesASecond(Seconds);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = open,
                    hitMilliseconds = new
                    {
                        first = Math.Round(first, 3),
                        median = hits.At(0.5),
                        of99In100 = hits.At(0.99),
                        most = hits.Most,
                    },
                    calmBytesASecond = labels,
                }
            )
        );
        // The opening must stay below 30 milliseconds and 99 of 100 hits below 1, so about three
        // of the 330 may take longer. The median, the first and the longest hit are only reported.
        // A single byte in the quiet room fails the trial.
        return open < 30 && hits.At(0.99) < 1 && labels == 0 ? 0 : 1;
    }
}
