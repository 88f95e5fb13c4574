/*
 * Opens three screens of the border in one signed-in game, takes the longest step of each opening
 * through a shared ShownGame, and then drives a combat recorder by hand, outside any fight. The
 * saved data and the active events are loaded before the first screen opens. The figures are
 * printed as one line of JSON, and the result is 0 when they all stay within their limits,
 * otherwise 1.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// What the border costs: the longest step while its screens first open, and what a fight's log adds to a step.
/// </summary>
static class RaidTimes
{
    [Trial(
        "--raid-times",
        "measures how long the screens of the border keep the game waiting when they first open, and what the log "
            + "of a fight costs"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Ask(_ => BorderBlockadeService.Instance.GetActiveEventsAsync(forceRefresh: true));
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double wall = shown.Run(first: static () => Popups.Open<BorderBlockadePopup>()),
            prizes = shown.Run(first: BorderBlockadePopupController.OpenCalamityRewardPopup);
        double board = shown.Run(first: static () =>
            Popups
                .Get<BlessingRaidPopup>()
                .Controller.Open(Game.Of<Content>().All<BorderBlockadeSeasonConfig>().First(), null, null)
        );

        const int Steps = 90 * Clock.StepsPerSecond;
        double log = double.MaxValue;
        long bytes = long.MaxValue;
        // The least of five rounds counts, so a pause of the machine or something set up once in
        // the first round doesn't spoil the figure, while bytes that every round allocates still
        // show.
        for (int again = 0; again < 5; again++)
        {
            var recorder = new BorderBlockadeCombatRecorder();
            recorder.Begin(0);
            long before = GC.GetAllocatedBytesForCurrentThread(),
                start = Stopwatch.GetTimestamp();
            for (int step = 0; step < Steps; step++)
            {
                recorder.Tick(Clock.StepSeconds, Clock.StepSeconds, false, false, 0);
                // Health falls by one in each step, the last time from 1 to 0, so no call reports
                // an unchanged value.
                recorder.RecordHpChange(Steps - step, Steps - step - 1, Steps, 0);
            }
            log = Math.Min(log, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Steps);
            bytes = Math.Min(bytes, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    wallMilliseconds = wall,
                    prizesMilliseconds = prizes,
                    boardMilliseconds = board,
                    logMillisecondsAStep = Math.Round(log, 6),
                    logBytes = bytes,
                }
            )
        );
        return Math.Max(wall, Math.Max(prizes, board)) < 30 && log < 0.01 && bytes == 0 ? 0 : 1;
    }
}
