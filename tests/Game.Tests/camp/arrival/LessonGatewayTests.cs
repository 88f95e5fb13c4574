/*
 * Checks how a player gets from the lessons into the camp: after the last lesson, after a first
 * defeat, when the camp's arrival throws and when the server can't be reached. The constructor
 * signs in and waits until the player is in the camp, and Lessons.Leave then starts the way that
 * most tests follow. It counts as finished when tutorialDone is set and the screen is no longer
 * covered. The test without a line starts two further games, one after the other, on the same
 * files and server to imitate a restart.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class LessonGatewayTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    GameManager Play => _driver.Find<GameManager>();
    ServerAuthorityData Known => _driver.Find<SaveLoadDataManager>().Server;
    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public LessonGatewayTests()
    {
        _driver.SignIn();
        _driver.StepUntil(() => Whereabouts.IsInCamp, 10);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_last_lesson_leads_into_the_camp()
    {
        RoomController? before = Play.CurrentRoom;
        Play.Lessons.Leave();
        _driver.StepUntil(() => Known.tutorialDone && !Covers.IsCovered, 10);
        // The flag could be set without any move, so the room must be another object as well.
        Assert.NotSame(before, Play.CurrentRoom);
        _driver.WaitForPlay();
    }

    [Fact]
    public void A_camp_that_fails_late_is_seen_all_the_same()
    {
        // The handler throws just when the room becomes active. The cover must lift nevertheless,
        // and the log must hold this one error.
        EventManager.Instance.OnRoomPhaseChanged += static phase =>
        {
            if (phase == GameManager.RoomPhase.Active)
                throw new InvalidOperationException("arriving");
        };
        Play.Lessons.Leave();
        _driver.StepUntil(() => Known.tutorialDone && !Covers.IsCovered, 10);
        Assert.Contains("arriving", Assert.Single(_driver.Log.Errors), StringComparison.Ordinal);
        _driver.Log.Errors.Clear();
        _driver.WaitForPlay();
    }

    [Fact]
    public void Who_wakes_up_after_his_first_defeat_is_spared_the_news()
    {
        _driver.WaitForCamp();
        _driver.Game.Add<INoticeBoard>(new Unread());
        Routine entry = Play.Run(Play.Lessons.Co_CampEntryAfterDeathTutorial());
        // The camp must still be held when the entry routine ends. It is let go afterwards, when
        // the arrival flow is idle.
        _driver.StepUntil(() => entry.HasEnded && Play.Arrival.Hold.IsHeld, 1);
        _driver.StepUntil(() => !Play.InGamePlayPauseCheck() && _driver.Find<CampArrivalFlowManager>().IsIdle, 5);
    }

    [Fact]
    public void Without_a_line_the_hero_is_in_his_camp_and_the_server_hears_of_it_after_a_restart()
    {
        var disk = new ForgetfulFiles();
        // Files and server outlive both games; they are all that the second one can learn from.
        using var lasting = new OwnServer();
        using (GameDriver driver = GameDriver.Start("1.Game", files: disk, server: new LastingServer(lasting)))
        {
            driver.Server.IsCut = true;
            Task entry = BackgroundSignIn.SignInAsync();
            GameManager play = driver.Find<GameManager>();
            driver.StepUntil(() => Whereabouts.IsInCamp, 10);
            play.Lessons.Leave();
            driver.StepUntil(() => driver.Find<SaveLoadDataManager>().Server.tutorialDone, 5);
            driver.StepUntil(
                () => !driver.Find<TransitionCanvasManager>().IsCovered && !play.InGamePlayPauseCheck(),
                5
            );
            driver.FinishSaving();
            // The sign-in is still waiting, so tutorialDone was set here without an answer from
            // the server.
            Assert.False(entry.IsCompleted);
        }
        using (GameDriver driver = GameDriver.Start("1.Game", files: disk, server: new LastingServer(lasting)))
        {
            driver.SignIn();
            // The second game must send the call by itself, since the test doesn't leave any
            // lesson in it.
            driver.StepUntil(() => driver.Server.Calls.Any(call => call.Function == "tutorialSetDone"), 10);
            driver.Run(0.5f);
            // Asked once more, the server reports no change, which shows that it had already
            // stored the first call.
            Assert.False(driver.Ask(BackendClients.Save.SetTutorialDoneAsync).changed);
            Assert.True(driver.Find<SaveLoadDataManager>().Server.tutorialDone);
        }
    }

    /// <summary>
    /// The automatic opening throws as soon as it is called, not at the first step, because the
    /// method is no iterator. The other method is one and ends at once.
    /// </summary>
    sealed class Unread : INoticeBoard
    {
        public System.Collections.IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed() =>
            throw new InvalidOperationException("Nobody wants to read that now.");

        public System.Collections.IEnumerator Co_ShowNoticesAndWaitUntilClosed()
        {
            yield break;
        }

        public void Close() { }
    }
}
