/*
 * Leaves the camp again and again while notices are on their way, and counts as a finding each
 * look at which the notice view or the list of news is still up. Play signs in, publishes news,
 * waits for the list, closes it, and then calls Leave on one and the same game, so each round
 * starts from what the last one left behind. The findings and the logged errors together decide
 * the exit code, while the number of notices seen is only reported.
 */
using Engine;

/// <summary>The hero leaves the camp while news are being loaded, shown or closed. No news may cover a fight.</summary>
sealed class NoticeStops(GameDriver driver, Random chance)
{
    readonly CampArrivalFlowManager _queue = driver.Find<CampArrivalFlowManager>();
    readonly NoticeView _view = driver.Find<PopupCanvasManager>().noticeView;
    readonly SaveLoadDataManager _save = driver.Find<SaveLoadDataManager>();
    readonly Findings _left = new();
    int _seen;

    [Trial(
        "--notice-stops",
        "lets the hero leave the camp that often while there are news, at random moments, and checks that "
            + "none are seen afterwards"
    )]
    public static int Play(int times = 50, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        driver.SignIn();
        driver.PublishFive();
        driver.StepUntil(static () => Popups.Get<NoticePopupUI>().IsOpen, 20);
        Popups.Get<NoticePopupUI>().Close();
        var stops = new NoticeStops(driver, new Random(seed));
        for (int time = 0; time < times; time++)
            stops.Leave(time);
        Trials.Tell(
            new
            {
                times,
                seenBefore = stops._seen,
                seenInAFight = stops._left.Count,
                errors = driver.Log.Errors.Count,
            }
        );
        return stops._left.Count + driver.Log.Errors.Count == 0 ? 0 : 1;
    }

    /// <summary>Lets notices come into the camp, and leaves it at a random moment.</summary>
    void Leave(int time)
    {
        if (chance.Next(3) == 0)
            NoticeService.InvalidateAndStalePreload();
        driver.Server.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() : 0;
        _queue.Enqueue(CampArrivalFlowManager.Step.Notice, Game.Of<INoticeBoard>().Co_ShowNoticesAndWaitUntilClosed);
        // Three waits in four end within 1.5 seconds and the others within 18, so the departure
        // can fall into loading as well as into reading.
        driver.Run((float)(chance.NextDouble() * (chance.Next(4) == 0 ? 18 : 1.5)));
        if (_view.IsActive)
            _seen++;
        _queue.CancelForCampExit("CampToRunDeparture");
        _save.Progress.currentStage = StageType.Prison;
        // Until then the cover of the way out has closed.
        driver.Run(0.25f);
        // The looks come 0.25, 0.55, 0.85 and 1.15 seconds after leaving, so a notice whose
        // loading ends late is found too.
        for (int look = 0; look < 4; look++)
        {
            _left.Expect(
                !_view.IsActive && !Popups.Get<NoticePopupUI>().IsOpen,
                $"time {time}, look {look}: {(_view.IsActive ? "a notice" : "the list of news")} lies over the fight"
            );
            driver.Run(0.3f);
        }
        _save.Progress.currentStage = StageType.Camp;
    }
}
