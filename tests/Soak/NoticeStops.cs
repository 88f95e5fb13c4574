/*
 * Queues the notice again and again in one running game, lets a random time pass, and then leaves
 * the camp: the queue is cancelled first, and the stage is changed after it. Four looks follow,
 * and a notice or list that is open in one of them is a finding. Findings and logged errors decide
 * the result, while the number of notices seen before is just told.
 */
using Engine;

/// <summary>
/// The hero leaves the camp while news are asked for, come, stay or go. No news may lie over a fight.
/// </summary>
static class NoticeStops
{
    [Trial(
        "--notice-stops",
        "lets the hero leave that often during a notice, at random moments, and looks whether anything of it is "
            + "seen afterwards"
    )]
    public static int Play(int times = 50, int seed = 1)
    {
        var chance = new Random(seed);
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        driver.SignIn();
        driver.StepUntil(static () => Popups.Get<NoticePopupUI>().IsOpen, 20);
        Popups.Get<NoticePopupUI>().Close();
        CampArrivalFlowManager queue = driver.Find<CampArrivalFlowManager>();
        NoticeView view = driver.Find<PopupCanvasManager>().noticeView;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        var left = new Findings();
        int seen = 0;
        for (int i = 0; i < times; i++)
        {
            if (chance.Next(3) == 0)
                NoticeService.InvalidateAndStalePreload();
            driver.Server.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() : 0;
            queue.Enqueue(CampArrivalFlowManager.Step.Notice, Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed);
            // One time in four up to 18 seconds, otherwise up to 1.5.
            driver.Run((float)(chance.NextDouble() * (chance.Next(4) == 0 ? 18 : 1.5)));
            if (view.IsActive)
                seen++;
            queue.CancelForCampExit("CampToRunDeparture");
            save.Progress.currentStage = StageType.Prison;
            // The cover closes meanwhile.
            driver.Run(0.25f);
            // The looks come 0.25, 0.55, 0.85 and 1.15 seconds after he left, so the last is later
            // than the longest delay, just under 1 second. One time can bring up to four findings.
            for (int look = 0; look < 4; look++)
            {
                left.Expect(
                    !view.IsActive && !Popups.Get<NoticePopupUI>().IsOpen,
                    $"time {i}, look {look}: {(view.IsActive ? "a notice" : "the list of news")} lies over the fight"
                );
                driver.Run(0.3f);
            }
            // The next notice is queued in the camp again.
            save.Progress.currentStage = StageType.Camp;
        }
        Trials.Tell(
            new
            {
                times,
                seenBefore = seen,
                seenInAFight = left.Count,
                errors = driver.Log.Errors.Count,
            }
        );
        return left.Count + driver.Log.Errors.Count == 0 ? 0 : 1;
    }
}
